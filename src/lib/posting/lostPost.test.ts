import { beforeEach, describe, expect, test, vi } from 'vitest';
import { NoAnswer } from '../insist';

const kept = vi.hoisted(() => new Map<string, string>());
vi.mock('#/platform/kv', () => ({
  get: async (key: string) => kept.get(key) ?? null,
  set: async (key: string, value: string) => void kept.set(key, value),
  remove: async (key: string) => void kept.delete(key),
}));
const documents = vi.hoisted(() => new Set<string>());
vi.mock('#/platform/files', () => ({
  async keepDocument(_: string, name: string) {
    documents.add(name);
    return name;
  },
  deleteDocument: async (name: string) => void documents.delete(name),
}));
const uploadMedia = vi.hoisted(() => vi.fn(async () => ({ media_id: 'm1' })));
vi.mock('#/media', () => ({ uploadMedia }));
const server = vi.hoisted(() => ({
  postSent: vi.fn(),
  takeBack: vi.fn(),
  postGet: vi.fn(),
  createPost: vi.fn(async () => ({ id: 'v1' })),
}));
vi.mock('#/social', () => ({ social: server }));
/** The tabs that are there, each with what tells that it is gone, and that others are done with it. */
const tabs = vi.hoisted(() => new Map<string, Promise<void>>());
vi.mock('#/platform/otherTabs', () => ({
  stay: () => undefined,
  onceGone(page: string, act: () => Promise<void>) {
    const done = (tabs.get(page) ?? Promise.resolve()).then(act);
    tabs.set(page, done);
    return done;
  },
}));

const settled = () => new Promise((resolve) => setTimeout(resolve, 5));
const OUT = 'Your post got through';
const LOST = "Your post didn't get through";

/** A start of the app, which remembers nothing but what was kept. */
async function start(owner = 'ann') {
  vi.resetModules();
  const [
    { newPublication, hasUnfinishedPosts, forgetPosts },
    { followLostPosts },
    { accountInForce },
    { Alert },
    { emitServerBack },
    page,
    { unsharedVoices },
  ] = await Promise.all([
    import('./publication'),
    import('./lostPost'),
    import('../accountInForce'),
    import('../appAlert'),
    import('../serverBack'),
    import('../pageName'),
    import('./unsharedVoices'),
  ]);
  const alert = vi.spyOn(Alert, 'alert');
  accountInForce.set(owner);
  followLostPosts(owner, () => `token of ${owner}`);
  await settled();
  return {
    newPublication,
    hasUnfinishedPosts,
    forgetPosts,
    unsharedVoices,
    emitServerBack,
    page: page.PAGE_HEADER['X-Page'],
    told: () => alert.mock.calls.map(([title]) => title),
  };
}

beforeEach(() => {
  kept.clear();
  tabs.clear();
  documents.clear();
  server.createPost.mockClear();
  server.postSent.mockReset().mockResolvedValue({ sent: null });
  server.takeBack.mockReset().mockResolvedValue({});
  server.postGet.mockReset().mockResolvedValue({ processing: { stage: 'transcribing', progress: 0.5 } });
});

test.each([
  ['never arrived is told to be lost, and can’t arrive any more', null, LOST, 1],
  ['is out is told to be out', { kind: 'moment', id: 'm1' }, OUT, 0],
])('a post that ended with the app and %s, once and to its author', async (_, sent, title, takenBack) => {
  const first = await start();
  first.newPublication();
  await settled();
  expect(first.told()).toEqual([]);

  server.postSent.mockResolvedValue({ sent });
  expect((await start('ben')).told()).toEqual([]);
  expect((await start()).told()).toEqual([title]);
  expect(server.takeBack).toHaveBeenCalledTimes(takenBack);
  expect((await start()).told()).toEqual([]);
});

test.each(['end', 'giveUp'] as const)('after its %s a post is no news at the next start', async (way) => {
  const first = await start();
  first.newPublication()[way]();
  await settled();
  expect(kept.size).toBe(0);
  expect((await start()).told()).toEqual([]);
});

test('without a connection its author hears of it once the server is back', async () => {
  (await start()).newPublication();
  await settled();
  server.postSent.mockRejectedValue(new NoAnswer('No connection'));
  const app = await start();
  expect(app.told()).toEqual([]);
  server.postSent.mockResolvedValue({ sent: { kind: 'story', id: 's1' } });
  app.emitServerBack();
  await settled();
  expect(app.told()).toEqual([OUT]);
});

test('another tab leaves alone what this one is busy with, and tells of it once this one is gone', async () => {
  const first = await start();
  let close = () => {};
  tabs.set(first.page, new Promise((resolve) => (close = resolve)));
  first.newPublication();
  await settled();
  const second = await start();
  expect(server.postSent).not.toHaveBeenCalled();
  close();
  await settled();
  expect(second.told()).toEqual([LOST]);
});

test('of several tabs one alone tells what has become of a post', async () => {
  (await start()).newPublication();
  await settled();
  let answer = (_: unknown) => {};
  server.postSent.mockReturnValue(new Promise((resolve) => (answer = resolve)));
  const open = [await start(), await start()];
  answer({ sent: null });
  await settled();
  expect(open.flatMap(({ told }) => told())).toEqual([LOST]);
});

test('a post that got through doesn’t hide that another one is lost', async () => {
  const posts = ['one', 'two'].map((page) => ({ client_id: page, at: Date.now(), page }));
  kept.set('kivo.posting.ann', JSON.stringify(posts));
  server.postSent
    .mockResolvedValueOnce({ sent: null })
    .mockResolvedValue({ sent: { kind: 'story', id: 's1' } });
  expect((await start()).told().at(-1)).toBe(LOST);
});

test('a voice that the server still works on is followed like any other', async () => {
  (await start()).newPublication();
  await settled();
  server.postSent.mockResolvedValue({ sent: { kind: 'voice', id: 'v1' } });
  await start();
  const { voiceProcessing } = await import('./voicePosting');
  expect(voiceProcessing.get()).toMatchObject({ id: 'v1', stage: 'transcribing' });
});

describe('a voice that was going up when the app ended', () => {
  const voice = { uri: 'blob:take', mimeType: 'audio/mp4', seconds: 5, caption: 'Rain', topic: 'tea' };
  const keep = async () => (await start()).newPublication().keepVoice(voice);
  const nothingIsKept = () => expect([documents.size, kept.has('kivo.posting.ann')]).toEqual([0, false]);

  test('waits for its author through every start, and is shared once, under another id', async () => {
    await keep();
    expect((await start('ben')).unsharedVoices.get()).toEqual([]);
    await start();
    const { told, unsharedVoices } = await start();
    expect(told()).toEqual([]);
    expect(unsharedVoices.get()).toMatchObject([{ owner: 'ann', error: expect.stringContaining('“Rain”') }]);

    unsharedVoices.get()[0]!.answer(true);
    await settled();
    const client_id = expect.any(String);
    const post = { caption: 'Rain', topic: 'tea', duration_s: 5, audio_ref: 'm1', client_id };
    expect(server.createPost.mock.calls).toEqual([['token of ann', post]]);
    const [[, sent]] = server.createPost.mock.calls as unknown as [[string, { client_id: string }]];
    expect(server.takeBack.mock.calls).toHaveLength(2);
    expect(server.takeBack).not.toHaveBeenCalledWith('token of ann', sent.client_id);
    nothingIsKept();
  });

  test('is forgotten once its author discards it, or the server has it after all', async () => {
    await keep();
    (await start()).unsharedVoices.get()[0]!.answer(false);
    await settled();
    nothingIsKept();

    await keep();
    server.postSent.mockResolvedValue({ sent: { kind: 'voice', id: 'v1' } });
    const { told, unsharedVoices } = await start();
    expect([told(), unsharedVoices.get()]).toEqual([[OUT], []]);
    nothingIsKept();
  });

  test('would be lost by a log-out, also before the server has answered', async () => {
    await keep();
    server.postSent.mockRejectedValue(new NoAnswer('No connection'));
    const { hasUnfinishedPosts, forgetPosts } = await start();
    expect(hasUnfinishedPosts('ann')).toBe(true);
    forgetPosts('ann');
    await settled();
    nothingIsKept();
  });
});

test.each([
  ['an older version', '1', [LOST]],
  ['a damaged store', '[null, {"at": 5}, 7', []],
  ['odd entries', '[null, {"at": 5}, 7]', []],
])('what %s has left is read', async (_, text, told) => {
  kept.set('kivo.posting.ann', text);
  expect((await start()).told()).toEqual(told);
});
