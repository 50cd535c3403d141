import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';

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
  readFile: async (name: string) => name,
  writeCacheFile: async (name: string) => name,
}));
vi.mock('#/platform/appState', () => ({ activity: () => 'active', onActivity: () => () => undefined }));
vi.mock('#/platform/otherTabs', () => ({
  onceGone: (_: string, act: () => Promise<void>) => act(),
  watchOtherTabs: () => () => false,
}));
const server = vi.hoisted(() => ({
  postSent: vi.fn(),
  postComments: vi.fn(async (..._: unknown[]) => ({})),
}));
vi.mock('#/social', () => ({ social: server }));
const showToast = vi.hoisted(() => vi.fn());
vi.mock('../toastBus', () => ({ showToast }));

const settled = () => new Promise((resolve) => setTimeout(resolve, 5));

/** A start of the app with Ann's account in force, which remembers nothing but what was kept. */
async function start() {
  vi.resetModules();
  showToast.mockClear();
  const [left, { unpostedComments }, { markIntroDone }, inForce, { emitServerBack }] = await Promise.all([
    import('./leftComments'),
    import('./unposted'),
    import('../startup'),
    import('../accountInForce'),
    import('../serverBack'),
  ]);
  inForce.tokenInForce.set('token of Ann');
  inForce.accountInForce.set('ann');
  left.tellUnposted();
  markIntroDone();
  await settled();
  const keep = async (post: string, name: string | undefined = post) => {
    unpostedComments('token of Ann', post).keep({
      key: `on ${post}`,
      text: 'Hi',
      answered: null,
      post: name,
    });
    await settled();
  };
  /** `reason`: what the server said, if it did. */
  const fail = async (post: string, reason = '', isSeen = false) => {
    const { NoAnswer } = await import('../insist');
    const error = reason ? new Error(reason) : new NoAnswer('away');
    left.noteFailed(`on ${post}`, { token: 'token of Ann', postId: post, post }, error, isSeen);
    await settled();
  };
  const change = async (name: string) => {
    inForce.tokenInForce.set(`token of ${name}`);
    inForce.accountInForce.set(name);
    await settled();
  };
  return {
    keep,
    fail,
    change,
    emitServerBack,
    told: () => showToast.mock.calls.map(([text]) => text as string),
  };
}

beforeEach(() => {
  kept.clear();
  documents.clear();
});

test('the next start tells once which comments aren’t posted, as soon as the server says so', async () => {
  const { keep, told } = await start();
  for (const post of ["bo's voice", "cy's Moment", "di's voice"]) await keep(post);
  // What is on its way in this run is no news.
  expect(told()).toEqual([]);

  server.postSent.mockRejectedValue(new Error('away'));
  const next = await start();
  expect(next.told()).toEqual([]);
  // Of one of them only the answer was lost.
  server.postSent.mockImplementation(async (_: string, key: string) => ({
    sent: key === "on cy's Moment" ? { kind: 'comment_moment', id: 'c1' } : null,
  }));
  next.emitServerBack();
  await settled();
  const news = "Your comments on bo's voice and di's voice aren't posted — they wait there";
  expect(next.told()).toEqual([news]);
  expect([...kept.values()].join()).not.toContain("cy's Moment");
  expect((await start()).told()).toEqual([]);
});

test('failures of a moment are told together, a refusal with its reason, and none of them at the next start', async () => {
  server.postSent.mockResolvedValue({ sent: null });
  const { keep, fail, told } = await start();
  for (const post of ["bo's voice", "cy's voice", "di's story", 'one on show']) await keep(post);
  await fail('one on show', '', true);
  expect(told()).toEqual([]);
  await fail("bo's voice");
  await fail("cy's voice");
  await fail("di's story", 'Comments are off');
  const waiting = "Your comments on bo's voice and cy's voice aren't posted — they wait there";
  expect(told()).toEqual([
    "Your comment on bo's voice isn't posted — it waits there",
    waiting,
    `${waiting}\nYour comment on di's story isn't posted: Comments are off`,
  ]);
  expect((await start()).told()).toEqual([]);
});

test('what failed behind another account is told of in its own, unless it is on its way again', async () => {
  server.postSent.mockResolvedValue({ sent: null });
  const { keep, fail, change, told } = await start();
  const posts = ["bo's voice", "cy's voice", "di's voice"];
  for (const post of posts) await keep(post);
  await change('Bo');
  for (const post of posts) await fail(post, post === "cy's voice" ? 'You are muted' : '');
  expect(told()).toEqual([]);
  await keep("di's voice");
  await change('Ann');
  expect(told()).toEqual([
    "Your comment on bo's voice isn't posted — it waits there\nYour comment on cy's voice isn't posted: You are muted",
  ]);
});

const GONE = "That post isn't there any more";

/** A voice comment that is on its way. */
async function speak(post: string) {
  const { unpostedComments } = await import('./unposted');
  const file = Promise.resolve({ uri: 'take', mimeType: 'audio/mp4' });
  const voice = { seconds: 9, shape: null, file };
  const words = { key: `on ${post}`, text: '', answered: null, post, kind: 'comment_voice' as const };
  unpostedComments('token of Ann', post).keep({ ...words, voice });
  await settled();
  expect(documents.size).toBe(1);
}

test('a voice comment ends with its file when its post is gone, which its author hears', async () => {
  server.postSent.mockResolvedValue({ sent: null });
  const { fail, told } = await start();
  await speak("bo's voice");
  await fail("bo's voice", GONE);
  expect([kept.size, documents.size]).toEqual([0, 0]);
  const news = [`Your comment on bo's voice isn't posted: ${GONE}`];
  expect(told()).toEqual(news);

  await speak("bo's voice");
  server.postComments.mockRejectedValueOnce(new Error(GONE));
  expect((await start()).told()).toEqual(news);
  expect([kept.size, documents.size]).toEqual([0, 0]);

  // It is deleted after its author has heard that the comment waits there.
  await speak("bo's voice");
  expect((await start()).told()).toHaveLength(1);
  server.postComments.mockRejectedValueOnce(new Error(GONE));
  expect((await start()).told()).toEqual([]);
  expect([kept.size, documents.size]).toEqual([0, 0]);
});

test('a comment that was written while the phone had lost the time isn’t thrown away as old', async () => {
  server.postSent.mockResolvedValue({ sent: null });
  const { keep } = await start();
  const clock = vi.spyOn(Date, 'now').mockReturnValue(86_400_000);
  await keep("bo's voice");
  clock.mockRestore();
  expect((await start()).told()).toEqual(["Your comment on bo's voice isn't posted — it waits there"]);
});

test('a voice comment of long ago ends with its file', async () => {
  server.postSent.mockResolvedValue({ sent: null });
  await start();
  await speak("bo's voice");
  const later = Date.now() + 31 * 86_400_000;
  vi.spyOn(Date, 'now').mockReturnValue(later);
  onTestFinished(() => void vi.restoreAllMocks());
  expect((await start()).told()).toEqual([]);
  expect([kept.size, documents.size]).toEqual([0, 0]);
});

test('a comment that an older version kept without the name of its post isn’t told of', async () => {
  server.postSent.mockResolvedValue({ sent: null });
  await (await start()).keep('p1', '');
  expect((await start()).told()).toEqual([]);
  expect([...kept.values()].join()).toContain('on p1');
});

test.each([
  ['ended elsewhere', 'ann', 'ann', ['Hi', 'spoken']],
  ['ended elsewhere, and somebody else signs in', 'ann', 'bo', []],
  ['was logged out', undefined, 'ann', []],
])('what was left unposted by a session that %s', async (_, heir, next, found) => {
  const { keep } = await start();
  const [{ forgetComments }, { unpostedComments }, { inherit }] = await Promise.all([
    import('./leftComments'),
    import('./unposted'),
    import('../sessionEnd'),
  ]);
  await keep('a post');
  const file = Promise.resolve({ uri: 'take', mimeType: 'audio/mp4' });
  const voice = { seconds: 9, shape: null, file };
  unpostedComments('token of Ann', 'a post').keep({ key: 'v', text: '', answered: null, voice });
  await settled();
  expect(documents.size).toBe(1);
  await forgetComments('token of Ann', heir);
  expect([kept.size, documents.size]).toEqual([0, 0]);

  inherit('the next token', next);
  await settled();
  const back: unknown[] = [];
  unpostedComments('the next token', 'a post').takeUp((left) =>
    back.push(...left.map((each) => each.text || (each.voice && 'spoken'))),
  );
  await settled();
  expect(back).toEqual(found);
});
