// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import type { PostComment } from '#/contract/comments';
import type { CommentsApi } from '#/lib/comments/adapters';
import type { CommentItem } from '#/lib/comments/threads';
import { tokenInForce } from '#/lib/accountInForce';
import { NoAnswer } from '#/lib/insist';
import { createStore } from '#/lib/store';
import * as toastBus from '#/lib/toastBus';
import type { Outgoing } from '#/lib/voice/take';
import { useComments } from './useComments';

const take = vi.hoisted(() => ({ engine: {} as Record<string, unknown> }));
const takeBack = vi.hoisted(() => vi.fn(async () => ({})));
vi.mock('#/social', () => ({ social: { takeBack } }));
const kept = vi.hoisted(() => new Map<string, string>());
vi.mock('#/platform/kv', () => ({
  get: async (key: string) => kept.get(key) ?? null,
  set: async (key: string, value: string) => void kept.set(key, value),
  remove: async (key: string) => void kept.delete(key),
}));
const documents = vi.hoisted(() => new Set<string>());
vi.mock('#/platform/files', () => ({
  async keepDocument(address: string, name: string) {
    documents.add(name);
    return `${name} of ${address}`;
  },
  deleteDocument: async (address: string) => void documents.delete(address.split(' ')[0]!),
  async readFile(address: string) {
    if (!documents.has(address.split(' ')[0]!)) throw new Error('That file is gone');
    return address;
  },
  writeCacheFile: async (_: string, bytes: string) => `copy of ${bytes}`,
}));
const uploadMedia = vi.hoisted(() => vi.fn(async (..._: unknown[]) => ({ media_id: 'm1' })));
vi.mock('#/media/upload', () => ({ uploadMedia }));
vi.mock('#/platform/recorder', () => ({ dropTake: vi.fn(), hasMicPermission: async () => false }));
vi.mock('#/lib/voice/useTake', () => ({ useTake: () => take.engine }));
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

beforeEach(() => {
  takeBack.mockClear();
  kept.clear();
  documents.clear();
});

let posts = 0;
/** Of the run of the app that is on. */
let run = { useComments };
async function restart() {
  const first = { useComments };
  onTestFinished(() => void (run = first));
  vi.resetModules();
  run = await import('./useComments');
  const inForce = await import('#/lib/accountInForce');
  inForce.tokenInForce.set('t');
}

/** A composer over a server that says what `add` says, with a take that only goes from phase to phase. */
async function setUp(
  add: CommentsApi['add'],
  comments: Partial<PostComment>[] = [],
  postId = `post ${(posts += 1)}`,
) {
  const state = createStore({ phase: 'empty', seconds: 2, message: '' });
  const set = (phase: string, message = '') => state.set((held) => ({ ...held, phase, message }));
  let recorded: Outgoing = {
    seconds: 2,
    shape: null,
    file: Promise.resolve({ uri: 'a', mimeType: 'audio/mp4' }),
  };
  take.engine = {
    state,
    handOver() {
      const { phase } = state.get();
      set('empty');
      return phase === 'take' || phase === 'recording' ? recorded : null;
    },
    async putBack(back: Outgoing) {
      recorded = back;
      set('take');
    },
    discard: () => set('empty'),
    stop: async () => set(state.get().phase === 'recording' ? 'take' : 'empty'),
  };
  const api = { list: async () => ({ comments }), add, takeBack: async () => ({}) } as unknown as CommentsApi;
  const sheet = {} as { now: ReturnType<typeof useComments> };
  function Sheet({ open }: { open: boolean }) {
    sheet.now = run.useComments({
      token: 't',
      postId,
      name: `bo's ${postId}`,
      me: 'ann',
      api,
      open,
      onWritten() {},
    });
    return null;
  }
  const root = createRoot(document.createElement('div'));
  const draw = (open: boolean) => act(async () => root.render(<Sheet open={open} />));
  await draw(true);
  const leave = () => act(async () => root.unmount());
  onTestFinished(leave);
  const phase = (next: string, message?: string) => act(async () => set(next, message));
  const send = () => act(async () => sheet.now.send());
  return { sheet, state, phase, send, draw, leave, api };
}

test.each([
  ['keeps its key when it is sent as it came back', false],
  ['gets a key of its own when it was recorded anew', true],
])('a voice comment that failed %s', async (_, isNew) => {
  const add = vi.fn<CommentsApi['add']>().mockRejectedValue(new Error('away'));
  const { state, phase, send } = await setUp(add);
  await phase('take');
  await send();
  await vi.waitFor(() => expect(state.get().phase).toBe('take'), 15_000);
  if (isNew) {
    await phase('recording');
    await phase('take');
  }
  await send();
  const [first, second] = add.mock.calls.map(([, , , , extras]) => extras.client_id);
  expect(second).toBeDefined();
  expect(second !== first).toBe(isNew);
});

test('all that failed comes back in turn, with its voice and whom it answers', async () => {
  const failures: (() => void)[] = [];
  const add = () => new Promise<never>((_, fail) => failures.push(() => fail(new Error('You are muted'))));
  const [kept, gone] = ['kept', 'gone'].map((id) => ({ id, author: {} }) as CommentItem);
  const there = [kept!, gone!];
  const { sheet, state, phase, send } = await setUp(add, there);
  const write = async (text: string, answered: CommentItem | null = null) => {
    await act(async () => (sheet.now.setDraft(text), sheet.now.answer(answered)));
    await send();
  };
  await write('one', kept);
  await phase('take');
  await write('');
  await write('three', gone);
  // The answered comment is deleted meanwhile.
  there.pop();
  // A blank that was left in the field keeps nobody's words away.
  await act(async () => sheet.now.setDraft(' '));
  for (const fail of failures) await act(async () => fail());

  const back = [];
  for (let turn = 0; turn < 3; turn += 1) {
    back.push([sheet.now.draft, sheet.now.answered?.id, state.get().phase]);
    await act(async () => (sheet.now.setDraft(''), sheet.now.answer(null), sheet.now.take.discard()));
  }
  expect(back).toEqual([
    ['one', 'kept', 'empty'],
    ['', undefined, 'take'],
    ['three', undefined, 'empty'],
  ]);
  expect(sheet.now.error).toBe('You are muted');
  await phase('starting');
  await phase('empty', 'Microphone access is off');
  expect(sheet.now.error).toBe('Microphone access is off');
});

test('what stood in the composer is there again after the page of its post had gone, and is still the same comment', async () => {
  const there: Partial<PostComment>[] = [];
  const add = vi.fn<CommentsApi['add']>().mockRejectedValue(new NoAnswer('The connection is slow'));
  const open = () => setUp(add, there, 'a post');
  let { sheet, state, phase, send, leave } = await open();
  await act(async () => sheet.now.setDraft('half'));
  await phase('take');
  await leave();
  ({ sheet, state, phase, send, leave } = await open());
  expect([sheet.now.draft, state.get().phase]).toEqual(['half', 'take']);
  await send();
  await leave();
  ({ sheet, send, leave } = await open());
  expect(sheet.now.draft).toBe('half');
  await send();
  const [first, second] = add.mock.calls.map(([, , , , extras]) => extras.client_id);
  expect(second).toBe(first);
  // The comment had reached the server after all.
  there.push({ id: 'half', client_id: first, author: {} as PostComment['author'] });
  await leave();
  ({ sheet, leave } = await open());
  await vi.waitFor(() => expect(sheet.now.draft).toBe(''));
});

test('a comment that came back is another one with a recording that ended as its page closed', async () => {
  const add = vi.fn<CommentsApi['add']>().mockRejectedValue(new NoAnswer('The connection is slow'));
  const { sheet, send, phase, leave } = await setUp(add, [], 'd post');
  await act(async () => sheet.now.setDraft('hello'));
  await send();
  await phase('recording');
  await leave();
  await (await setUp(add, [], 'd post')).send();
  const [first, second] = add.mock.calls.map(([, , , , extras]) => extras);
  expect(second!.duration_s).toBe(2);
  expect(second!.client_id).not.toBe(first!.client_id);
});

test('half a comment keeps the app from being loaded anew, also behind the closed sheet', async () => {
  await restart();
  const { areDraftsLeft } = await import('#/lib/unsavedWork');
  const { sheet, draw, leave } = await setUp(vi.fn());
  const write = (text: string) => act(async () => sheet.now.setDraft(text));
  await write('half');
  expect(areDraftsLeft()).toBe(true);
  await draw(false);
  expect(areDraftsLeft()).toBe(true);
  await write(' ');
  expect(areDraftsLeft()).toBe(false);
  await leave();
  expect(areDraftsLeft()).toBe(false);
});

test('the words of a comment whose fate is open outlast the app, which doesn’t post or keep them twice', async () => {
  const failed = vi.fn<CommentsApi['add']>().mockRejectedValue(new NoAnswer('The connection is slow'));
  const add = vi.fn<CommentsApi['add']>().mockReturnValue(new Promise(() => {}));
  const there = [{ id: 'kept', author: { username: 'bo' } } as PostComment];
  const open = (server = add, postId = 'b post') => setUp(server, there, postId);
  let { sheet, send } = await open(failed);
  await act(async () => (sheet.now.setDraft('one'), sheet.now.answer(there[0] as CommentItem)));
  await send();
  await vi.waitFor(() => expect(sheet.now.draft).toBe('one'));

  await restart();
  expect((await open(add, 'another')).sheet.now.draft).toBe('');
  ({ sheet, send } = await open());
  await vi.waitFor(() =>
    expect([sheet.now.draft, sheet.now.answered?.author.username]).toEqual(['one', 'bo']),
  );
  // The app is closed before the server answers.
  await send();
  expect(add.mock.lastCall![4].client_id).toBe(failed.mock.lastCall![4].client_id);

  await restart();
  ({ sheet, send } = await open());
  await vi.waitFor(() => expect(sheet.now.draft).toBe('one'));
  // It may be public: its author doesn't want it any more.
  await act(async () => (sheet.now.setDraft(''), sheet.now.answer(null)));
  await vi.waitFor(() => expect(takeBack).toHaveBeenCalledWith('t', failed.mock.lastCall![4].client_id));
  await vi.waitFor(() =>
    expect([...kept.keys()].filter((key) => key.startsWith('kivo.comments'))).toEqual([]),
  );
});

test('a voice comment that was on its way when the app ended stands in its composer again, until it is posted', async () => {
  const add = vi.fn<CommentsApi['add']>().mockReturnValue(new Promise(() => {}));
  let { state, phase, send } = await setUp(add, [], 'c post');
  await phase('take');
  await send();
  await vi.waitFor(() => expect([...kept.values()].join()).toContain('audio/mp4'));

  await restart();
  expect((await setUp(add, [], 'another')).state.get().phase).toBe('empty');
  ({ state, phase, send } = await setUp(add, [], 'c post'));
  await vi.waitFor(() => expect(state.get().phase).toBe('take'));
  add.mockImplementation(
    async (...[, , , , { client_id }]) => ({ id: 'v', client_id, author: {} }) as PostComment,
  );
  await send();
  const copy = { uri: expect.stringMatching(/^copy of comment_.* of a$/), mimeType: 'audio/mp4' };
  expect(uploadMedia).toHaveBeenLastCalledWith('t', expect.objectContaining(copy));
  const [first, second] = add.mock.calls.map(([, , , , extras]) => extras);
  expect(second).toEqual(first);
  await vi.waitFor(() => expect([kept.size, documents.size]).toEqual([0, 0]));
});

test('a comment that its author gave up by emptying the composer is taken back, and no other', async () => {
  const add = vi.fn<CommentsApi['add']>().mockRejectedValue(new NoAnswer('The connection is slow'));
  const { sheet, send } = await setUp(add);
  tokenInForce.set('t');
  await act(async () => sheet.now.setDraft('hello'));
  await send();
  await send();
  await act(async () => sheet.now.setDraft('hell'));
  expect(takeBack).not.toHaveBeenCalled();
  await act(async () => sheet.now.setDraft(''));
  await vi.waitFor(() =>
    expect(takeBack).toHaveBeenCalledExactlyOnceWith('t', add.mock.lastCall![4].client_id),
  );
});

test('words that came back leave the field when the server turns out to have them, unless they were changed', async () => {
  const there: Partial<PostComment>[] = [];
  const add = vi.fn<CommentsApi['add']>().mockRejectedValue(new NoAnswer('The connection is slow'));
  const { sheet, send, draw } = await setUp(add, there);
  for (const [text, later, left] of [
    ['hello', 'hello', ''],
    ['helo', 'hello', 'hello'],
  ] as const) {
    await act(async () => sheet.now.setDraft(text));
    await send();
    expect([sheet.now.draft, sheet.now.error]).toEqual([text, 'The connection is slow']);
    await act(async () => sheet.now.setDraft(later));
    const { client_id } = add.mock.lastCall![4];
    there.push({ id: text, client_id, author: {} as PostComment['author'] });
    await draw(false);
    await draw(true);
    expect(sheet.now.draft).toBe(left);
  }
});

test.each([
  ['starting', 'empty'],
  ['recording', 'take'],
])('nothing is recorded behind the closed sheet: a take that is %s is %s then', async (before, after) => {
  const { state, phase, draw } = await setUp(vi.fn());
  await phase(before);
  await draw(false);
  expect(state.get().phase).toBe(after);
});

test('a comment that couldn’t be deleted after its sheet was closed is told of', async () => {
  let fail = (_: Error) => {};
  const { sheet, draw, api } = await setUp(vi.fn(), [{ id: 'c', author: {} as PostComment['author'] }]);
  api.remove = () => new Promise((_, reject) => (fail = reject));
  const toasts = vi.spyOn(toastBus, 'showToast');
  for (const [isOpen, told] of [
    [true, 0],
    [false, 1],
  ] as const) {
    await draw(true);
    await act(async () => void sheet.now.remove({ id: 'c' } as CommentItem));
    await draw(isOpen);
    await act(async () => fail(new Error('The connection is slow')));
    expect(sheet.now.error).toBe('The connection is slow');
    expect(toasts).toHaveBeenCalledTimes(told);
  }
});
