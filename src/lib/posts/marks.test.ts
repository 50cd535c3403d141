import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { askedNow } from '../asked';
import { NoAnswer } from '../insist';
import {
  latestPosts,
  type MarkedPost,
  marksOf,
  notePosts,
  type PostMarks,
  resetMarks,
  setMark,
  takeMarks,
  takeRemoval,
} from './marks';
import {
  notifyPostDeleted,
  notifyPostReturned,
  notifyPostStats,
  onPostDeleted,
  onPostReturned,
} from './postEvents';

const toasts = vi.hoisted((): string[] => []);
vi.mock('../toastBus', () => ({ showToast: (text: string) => toasts.push(text) }));

const record = (marks: Partial<MarkedPost> = {}): MarkedPost => ({
  id: 'p1',
  liked: false,
  saved: false,
  likes: 0,
  comments: 0,
  shares: 0,
  views: 0,
  ...marks,
});
const shown = () => {
  const { liked, likes } = marksOf(record());
  return `${liked ? 'liked' : 'not liked'}, ${likes}`;
};
const settled = () => new Promise((resolve) => setTimeout(resolve, 0));

/** A server that answers when it is told to. */
function slowServer() {
  const asks: {
    on: boolean;
    answer: (reply?: Partial<PostMarks>) => Promise<void>;
    fail: () => Promise<void>;
  }[] = [];
  const send = (on: boolean) =>
    new Promise<Partial<PostMarks>>((resolve, reject) => {
      asks.push({
        on,
        answer: async (reply = {}) => (resolve(reply), void (await settled())),
        fail: async () => (reject(new Error('offline')), void (await settled())),
      });
    });
  return { asks, like: (on: boolean) => setMark(record(), 'liked', on, send) };
}

beforeEach(resetMarks);

test('a post that was liked in one list is liked, and counted once, in every other', async () => {
  const home = record();
  const reel = record();
  setMark(reel, 'liked', true, async () => ({}));
  expect(marksOf(home)).toMatchObject({ liked: true, likes: 1 });
  await settled();
  setMark(home, 'liked', false, async () => ({}));
  expect(marksOf(reel)).toMatchObject({ liked: false, likes: 0 });
});

test('a press on another phone shows here, unless one from here is still on its way', async () => {
  const { asks, like } = slowServer();
  like(true);
  takeMarks('p1', { liked: false });
  expect(shown()).toBe('liked, 1');
  await asks[0]?.answer();
  takeMarks('p1', { liked: false });
  notifyPostStats([{ id: 'p1', likes: 0 }]);
  expect(shown()).toBe('not liked, 0');
});

test('what the server tells of after a silence is older than what was pressed or deleted since, and brings back what was withheld', async () => {
  const returned: string[] = [];
  onTestFinished(onPostReturned((id) => returned.push(id)));
  notePosts([record(), record({ id: 'p2' })], askedNow());
  notePosts([record({ id: 'p3' })], askedNow());
  marksOf(record({ id: 'never sent' }));
  expect(latestPosts(1)).toEqual(['p3']);
  expect(latestPosts(9).toSorted()).toEqual(['p1', 'p2', 'p3']);

  notifyPostDeleted('p2');
  const asked = askedNow();
  notifyPostDeleted('p3');
  setMark(record(), 'liked', true, async () => ({}));
  await settled();
  for (const id of ['p1', 'p2', 'p3']) takeMarks(id, { liked: false }, asked);
  notifyPostStats([{ id: 'p1', likes: 0, views: 5 }], asked);
  expect([shown(), marksOf(record()).views, returned]).toEqual(['liked, 1', 5, ['p2']]);
});

test('presses and live counts win over records asked for before them; later ones correct them', async () => {
  const { asks, like } = slowServer();
  const before = askedNow();
  like(true);
  const meanwhile = askedNow();
  notePosts([record({ likes: 7 })], before);
  notePosts([record({ likes: 7, views: 3 })], meanwhile);
  expect(shown()).toBe('liked, 1');
  // What nobody pressed is taken from the same record.
  expect(marksOf(record()).views).toBe(3);
  await asks[0]!.answer({ likes: 8 });
  notePosts([record({ likes: 7 })], meanwhile);
  expect(shown()).toBe('liked, 8');
  const late = askedNow();
  notifyPostStats([{ id: 'p1', likes: 9 }]);
  notePosts([record({ liked: true, likes: 8 })], late);
  expect(shown()).toBe('liked, 9');
  notePosts([record({ likes: 4 })], askedNow());
  expect(shown()).toBe('not liked, 4');
});

test.each([
  ['the only press fails', [true], ['fail'], [true], 'not liked, 0'],
  [
    'the second press waits for the first',
    [true, false],
    ['answer', 'answer'],
    [true, false],
    'not liked, 0',
  ],
  ['both fail', [true, false], ['fail', 'fail'], [true, false], 'not liked, 0'],
  ['only the second fails', [true, false], ['answer', 'fail'], [true, false], 'liked, 1'],
  ['a third press is what the server has by then', [true, false, true], ['answer'], [true], 'liked, 1'],
] as const)('%s', async (_, presses, answers, sent, end) => {
  const { asks, like } = slowServer();
  presses.forEach(like);
  for (const [at, answer] of answers.entries()) await asks[at]![answer]();
  expect(asks.map(({ on }) => on)).toEqual(sent);
  expect(shown()).toBe(end);
});

test('a like whose answer is lost is sent again, unless it was taken back meanwhile', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const sent: boolean[] = [];
  const lost = [true, false, true];
  const like = (on: boolean) =>
    setMark(record(), 'liked', on, async (wanted) => {
      sent.push(wanted);
      if (lost.shift()) throw new NoAnswer('The connection is slow');
      return {};
    });
  like(true);
  await vi.advanceTimersByTimeAsync(5000);
  expect([shown(), sent]).toEqual(['liked, 1', [true, true]]);
  like(false);
  await vi.advanceTimersByTimeAsync(0);
  like(true);
  await vi.advanceTimersByTimeAsync(5000);
  expect([shown(), sent.slice(2)]).toEqual(['liked, 1', [false, true]]);
});

test.each([
  ['liked', true, []],
  ['saved', true, ["The post isn't saved. No connection"]],
  ['saved', false, ['The post is still saved. No connection']],
  ['reposted', true, ["The post isn't reposted. No connection"]],
  ['reposted', false, ['The post is still reposted. No connection']],
] as const)('a post that can’t be %s (%s) is told of, unless its heart shows it', async (mark, on, told) => {
  toasts.length = 0;
  setMark(record({ [mark]: !on }), mark, on, () => Promise.reject(new Error('No connection')));
  await settled();
  expect(marksOf(record())[mark]).toBe(!on);
  expect(toasts).toEqual(told);
});

test('an answer for the account before says nothing of this one', () => {
  const asked = askedNow();
  resetMarks();
  notePosts([record({ liked: true, likes: 5 })], asked);
  expect(shown()).toBe('not liked, 0');
});

test('a post that has come back stays when the server was asked before that', () => {
  const gone: string[] = [];
  onTestFinished(onPostDeleted((id) => gone.push(id)));
  marksOf(record());
  const early = askedNow();
  notifyPostReturned('p1');
  takeRemoval('p1', early);
  expect(gone).toEqual([]);
  takeRemoval('p1');
  expect(gone).toEqual(['p1']);
});
