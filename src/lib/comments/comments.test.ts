import { expect, onTestFinished, test, vi } from 'vitest';
import type { PostComment } from '#/contract/comments';
import { tokenInForce } from '../accountInForce';
import { NoAnswer } from '../insist';
import type { CommentsApi } from './adapters';
import { createCommentList } from './commentList';
import { isBusy } from '../unsavedWork';
import { commentAge, linesOf, threadsOf, without } from './threads';

const takeBack = vi.hoisted(() => vi.fn(async () => ({})));
vi.mock('#/social', () => ({ social: { takeBack } }));
vi.mock('#/platform/kv', () => ({ get: async () => null, set: async () => {}, remove: async () => {} }));

const comment = (id: string, parent_id: string | null = null): PostComment => ({
  id,
  parent_id,
  text: id,
  created_at: 0,
  author: { user_id: 'u', username: 'ann', name: 'Ann' } as PostComment['author'],
  likes: 0,
  liked: false,
  mine: false,
  can_delete: false,
  duration_s: 0,
});

test('an answer to an answer stands in the same thread; circles and loose ends are left out', () => {
  const items = [comment('a'), comment('b', 'a'), comment('c', 'b'), comment('x', 'gone')];
  const circle = [comment('p', 'q'), comment('q', 'p')];
  const threads = threadsOf([...items, ...circle]);
  expect(threads.map(({ top, replies }) => [top.id, ...replies.map(({ id }) => id)])).toEqual([
    ['a', 'b', 'c'],
  ]);
  expect(without(items, 'a').map(({ id }) => id)).toEqual(['x']);
});

test('answers show ten at a time', () => {
  const items = [comment('a'), ...Array.from({ length: 25 }, (_, at) => comment(`r${at}`, 'a'))];
  const shown = (pages: number) => {
    const lines = linesOf(threadsOf(items), new Map([['a', pages]]));
    return [lines.filter(({ kind }) => kind === 'reply').length, lines.at(-1)?.kind];
  };
  expect([0, 1, 2, 3].map(shown)).toEqual([
    [0, 'comment'],
    [10, 'more'],
    [20, 'more'],
    [25, 'reply'],
  ]);
});

test.each([
  [59, 'now'],
  [60, '1m'],
  [3599, '59m'],
  [86_399, '23h'],
  [604_799, '6d'],
  [604_800, '1w'],
  [-9, 'now'],
])('%i seconds old', (age, text) => expect(commentAge(1e9 - age, 1e12)).toBe(text));

/** A server whose answers come when the test says so. */
function setUp() {
  const waiting: { answer: (value: unknown) => void; fail: (error: Error) => void }[] = [];
  const later = () =>
    new Promise<never>((answer, fail) => waiting.push({ answer: answer as (value: unknown) => void, fail }));
  const api: CommentsApi = {
    list: vi.fn(later),
    add: vi.fn(later),
    like: vi.fn(later),
    remove: vi.fn(async () => undefined),
    transcribe: vi.fn(later),
  };
  const counts: number[] = [];
  const list = createCommentList('token', 'post', api);
  list.onCount((count) => counts.push(count));
  const ids = () => list.items.get()?.map(({ id }) => id);
  const settle = () => new Promise((resolve) => setTimeout(resolve));
  return { api, list, counts, ids, waiting, settle };
}
const draft = (text: string) => ({ text, parentId: null, voice: null });

test('a comment posted while the list loads stays, once, and under its key', async () => {
  const { list, ids, waiting, settle, counts } = setUp();
  void list.load();
  const { comment: own, sent } = list.post(draft('hello'), 'me');
  const { key } = own;
  expect(ids()).toEqual([key]);
  waiting[0]?.answer({ comments: [comment('old')] });
  await settle();
  expect(ids()).toEqual(['old', key]);
  // A list that came in between holds it already.
  void list.load();
  waiting[2]?.answer({ comments: [comment('old'), comment('new')] });
  await settle();
  waiting[1]?.answer(comment('new'));
  await sent;
  expect(ids()).toEqual(['old', 'new']);
  expect(list.items.get()?.[1]?._key).toBe(key);
  expect(counts).toEqual([2]);
  // No update waits for it.
  expect(isBusy()).toBe(false);
});

test.each([
  ['goes out again under the same id', false],
  ['is taken back once its author says something else', true],
])('a comment that fails is gone, and %s', async (_, isChanged) => {
  takeBack.mockClear();
  tokenInForce.set('token');
  const { api, list, ids, waiting, settle } = setUp();
  const first = list.post(draft('helo'), 'me');
  const failed = expect(first.sent).rejects.toThrow('offline');
  waiting[0]?.fail(new NoAnswer('offline'));
  await settle();
  waiting[1]?.fail(new NoAnswer('offline'));
  await failed;
  expect([ids(), list.standing.get().phase]).toEqual([[], 'unreached']);
  const { key } = list.post({ ...draft('hello'), before: first.comment, isChanged }, 'me').comment;
  await settle();
  const sent = vi.mocked(api.add).mock.calls.map(([, , , , extras]) => extras.client_id);
  expect(sent).toEqual([first.comment.key, key]);
  expect(key !== first.comment.key).toBe(isChanged);
  expect(takeBack.mock.calls).toEqual(isChanged ? [['token', first.comment.key]] : []);
});

test.each([
  ['is taken back, and never seen again', false],
  ['stays where its author has seen it', true],
])('a comment that is given up after a lost answer %s', async (_, isSeen) => {
  takeBack.mockClear();
  tokenInForce.set('token');
  const { list, ids, waiting, settle } = setUp();
  const { comment: own, sent } = list.post(draft('hello'), 'me');
  const failed = expect(sent).rejects.toThrow('offline');
  waiting[0]?.fail(new NoAnswer('offline'));
  await settle();
  waiting[1]?.fail(new NoAnswer('offline'));
  await failed;
  const there = { comments: [{ ...comment('new'), client_id: own.key }, comment('answer', 'new')] };
  const look = async () => {
    void list.load();
    waiting.at(-1)?.answer(there);
    await settle();
  };
  if (isSeen) await look();
  list.giveUp(own);
  await look();
  expect(ids()).toEqual(isSeen ? ['new', 'answer'] : []);
  expect(takeBack.mock.calls).toEqual(isSeen ? [] : [['token', own.key]]);
});

test('a comment whose answer is lost is looked for before it counts as failed', async () => {
  const { list, ids, waiting, settle } = setUp();
  const { comment: own, sent } = list.post(draft('hello'), 'me');
  waiting[0]?.fail(new NoAnswer('The connection is slow'));
  await settle();
  waiting[1]?.answer({ comments: [{ ...comment('new'), client_id: own.key }] });
  await sent;
  expect(ids()).toEqual(['new']);
});

test('a deleted comment takes its answers along, also out of a list that was asked for before', async () => {
  const { list, ids, waiting, settle, counts } = setUp();
  void list.load();
  waiting[0]?.answer({ comments: [comment('a'), comment('b', 'a'), comment('c')] });
  await settle();
  void list.load();
  await list.remove(comment('a'));
  expect(ids()).toEqual(['c']);
  expect(counts).toEqual([1]);
  waiting[1]?.answer({ comments: [comment('a'), comment('b', 'a'), comment('c')] });
  await settle();
  expect(ids()).toEqual(['c']);
});

test('a comment whose answer is lost stands there once, as soon as a list knows of it', async () => {
  const { api, list, ids, waiting, settle } = setUp();
  const { comment: own, sent } = list.post(draft('hello'), 'me');
  void list.load();
  const known = { ...comment('new'), client_id: own.key };
  waiting[1]?.answer({ comments: [known] });
  await settle();
  expect(ids()).toEqual(['new']);
  waiting[0]?.fail(new NoAnswer('offline'));
  await sent;
  await list.post({ ...draft('hello'), before: own }, 'me').sent;
  expect(ids()).toEqual(['new']);
  expect(api.add).toHaveBeenCalledOnce();
});

test('the last press of a heart holds: on the server, and over a list that was asked for before', async () => {
  const { api, list, waiting, settle } = setUp();
  const heart = () => list.items.get()?.map(({ liked, likes }) => [liked, likes]);
  void list.load();
  waiting[0]?.answer({ comments: [comment('a')] });
  await settle();
  void list.load();
  for (let press = 0; press < 3; press += 1) list.toggleLike(comment('a'));
  waiting[1]?.answer({ comments: [comment('a')] });
  await settle();
  expect(heart()).toEqual([[true, 1]]);
  list.toggleLike(comment('a'));
  waiting[2]?.answer({});
  await settle();
  waiting[3]?.fail(new Error('refused'));
  await settle();
  expect(vi.mocked(api.like!).mock.calls.map(([, , on]) => on)).toEqual([true, false]);
  expect(heart()).toEqual([[true, 1]]);
});

test('comments that the server refuses are not asked for again, and it says why', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { api, list, waiting } = setUp();
  const close = list.open();
  waiting[0]?.fail(new Error("That post isn't there any more"));
  await vi.advanceTimersByTimeAsync(20_000);
  expect(list.standing.get()).toEqual({ phase: 'refused', reason: "That post isn't there any more" });
  expect(api.list).toHaveBeenCalledOnce();
  close();
});

test('an open list that could not be loaded is asked for again until it comes, a closed one is not', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { api, list, ids, waiting } = setUp();
  const close = list.open();
  waiting[0]?.fail(new NoAnswer('offline'));
  await vi.advanceTimersByTimeAsync(5000);
  waiting[1]?.answer({ comments: [comment('a')] });
  await vi.advanceTimersByTimeAsync(20_000);
  expect(ids()).toEqual(['a']);
  list.open()();
  waiting[2]?.fail(new NoAnswer('offline'));
  await vi.advanceTimersByTimeAsync(20_000);
  expect(api.list).toHaveBeenCalledTimes(3);
  close();
});
