import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import type { PostView } from '#/api/postView';
import type { VoicePage, VoicePostRecord } from '#/contract/voice';
import { noteOpenOnPost } from '#/lib/posts/openOnPost';
import { notifyVoicePublished } from '#/lib/posts/postEvents';
import { emitServerBack } from '#/lib/serverBack';
import { createReelQueue, type ReelQueue } from './reelQueue';

interface Ask {
  feed: string;
  exclude: string[] | null;
  limit: number;
  requeue: boolean;
  answer: (ids: string, more?: boolean) => Promise<void>;
  fail: () => Promise<void>;
}

const server = vi.hoisted(() => ({ asks: [] as Ask[] }));
const snaps = vi.hoisted(() => ({ kept: null as unknown, put: [] as unknown[] }));
vi.mock('#/social', () => {
  const ask = (feed: string, exclude: string[] | null, limit: number, requeue = false) =>
    new Promise<VoicePage>((resolve, reject) => {
      const settled = () => vi.advanceTimersByTimeAsync(0).then(() => undefined);
      server.asks.push({
        feed,
        exclude,
        limit,
        requeue,
        answer: (ids, more = true) => (resolve({ posts: records(ids), more }), settled()),
        fail: () => (reject(new Error('offline')), settled()),
      });
    });
  return {
    social: {
      feed: (
        _token: string,
        feed: string,
        _before: null,
        exclude: string[],
        _paged: true,
        limit: number,
        again: boolean,
      ) => ask(feed, exclude, limit, again),
      feedPosts: (_token: string, feed: string, exclude: string[], limit: number) =>
        ask(feed, exclude, limit),
    },
  };
});
vi.mock('#/lib/snaps', () => ({
  snapsLoaded: async () => undefined,
  getSnap: () => snaps.kept,
  putSnap: (_token: string, _name: string, value: PostView[]) => snaps.put.push(ids(value)),
}));
vi.mock('#/lib/posts/feedTracker', () => ({
  createFeedTracker: () => ({ flush: async () => undefined, reset: vi.fn(), dispose: vi.fn() }),
}));
vi.mock('#/lib/voice/audio', () => ({ preloadUri: vi.fn(), stopActivePlayback: vi.fn() }));

let queue: ReelQueue;
beforeEach(() => {
  vi.useFakeTimers();
  server.asks.length = 0;
  Object.assign(snaps, { kept: null, put: [] });
  queue = createReelQueue();
});
afterEach(() => {
  queue.dispose();
  vi.useRealTimers();
});

/** One post for each letter. */
function records(letters: string): VoicePostRecord[] {
  const author = { username: 'ana', name: 'Ana' };
  return Array.from(letters, (id) => ({ id, author, media_id: `m${id}`, created_at: 0 }) as VoicePostRecord);
}
const ids = (posts: PostView[] | null) => posts && posts.map(({ id }) => id).join('');
const shown = () => ids(queue.state.get().posts);
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);
const last = () => server.asks.at(-1)!;

async function firstPage(letters: string, more = true) {
  void queue.load();
  await pass(0);
  await last().answer(letters, more);
}

test('after a swipe what lies behind the next page is ranked again', async () => {
  await firstPage('abcdefghi');
  expect(last()).toMatchObject({ feed: 'foryou', exclude: null, limit: 5, requeue: false });
  queue.showPage(2);
  await pass(200);
  queue.showPage(3);
  await pass(250);
  expect(server.asks).toHaveLength(2);
  expect(last()).toMatchObject({ exclude: [...'abcde'], limit: 4, requeue: true });

  queue.noteScroll(true);
  await last().answer('bxyz');
  expect(shown()).toBe('abcdefghi');
  queue.noteScroll(false);
  await pass(360);
  expect(shown()).toBe('abcdexyz');
  expect(snaps.put.at(-1)).toBe('exyz');
});

test('a new voice of one’s own changes only what lies ahead', async () => {
  await firstPage('abcdefghi');
  queue.showPage(1);
  await pass(250);
  await last().answer('');
  notifyVoicePublished({ id: 'n' } as PostView);
  await pass(0);
  await last().answer('xn');
  expect(shown()).toBe('abcxn');
  expect(queue.state.get()).toMatchObject({ page: 1, listKey: 1 });
});

test('a new ranking that comes late, or empty, changes nothing', async () => {
  await firstPage('abcdefghi');
  queue.showPage(1);
  await pass(250);
  const late = last();
  queue.showPage(2);
  await pass(250);
  await last().answer('');
  await late.answer('xyz');
  expect(shown()).toBe('abcdefghi');
});

test('near the end more is loaded, one request at a time, until nothing is left', async () => {
  await firstPage('ab');
  expect(last()).toMatchObject({ exclude: ['a', 'b'], limit: 4, requeue: false });
  await pass(3_000);
  expect(server.asks).toHaveLength(2);
  await last().fail();
  await pass(1_500);
  expect(server.asks).toHaveLength(3);
  await last().answer('bc');
  expect(shown()).toBe('abc');
  await pass(1_500);
  expect(server.asks).toHaveLength(4);
  await last().answer('');
  await pass(10_000);
  expect(server.asks).toHaveLength(4);
  expect(queue.state.get().more).toBe(false);
});

test('the list of the last visit shows at once, and keeps what the user has reached of it', async () => {
  snaps.kept = records('abcdefg');
  void queue.start('token');
  await pass(0);
  expect(shown()).toBe('abcdefg');
  const first = last();
  queue.showPage(2);
  await first.answer('bxy');
  expect(shown()).toBe('abcdxy');
  expect(queue.state.get().page).toBe(2);
});

test('the list of the last visit stays also when the first answer comes by itself after a refresh that failed', async () => {
  snaps.kept = records('abc');
  void queue.start('token');
  await pass(0);
  await last().fail();
  void queue.refresh();
  await pass(0);
  await last().fail();
  const { listKey } = queue.state.get();
  emitServerBack();
  await pass(0);
  await last().answer('xyz');
  expect(shown()).toBe('abxyz');
  expect(queue.state.get().listKey).toBe(listKey);
});

test('without an answer the kept list stays, and nothing kept leaves an empty one', async () => {
  void queue.load();
  await pass(0);
  await last().fail();
  expect(shown()).toBe('');
});

test('a feed chosen in between never gets posts of another', async () => {
  await firstPage('abc');
  const moreOfForYou = last();
  queue.showPage(1);
  void queue.choose('f1');
  void queue.choose('f2');
  await pass(250);
  expect(queue.state.get()).toMatchObject({ feed: 'f2', posts: null, page: 0 });
  await moreOfForYou.answer('defg');
  expect(shown()).toBeNull();
  expect(last()).toMatchObject({ feed: 'f2', limit: 5 });
  await last().answer('vwxyz');
  expect(shown()).toBe('vwxyz');
  expect(snaps.put.at(-1)).toBe('c');
});

test('a post that was taken out while another feed is on isn’t on show at the next start either', async () => {
  snaps.kept = records('abc');
  void queue.choose('f1');
  await pass(0);
  await last().answer('vwxyz');
  queue.remove('b');
  expect(snaps.put).toEqual(['ac']);
});

test.each([
  { removed: 'a', page: 2, after: 1, now: 'c' },
  { removed: 'c', page: 2, after: 2, now: 'd' },
  { removed: 'e', page: 2, after: 2, now: 'c' },
  { removed: 'e', page: 4, after: 3, now: 'd' },
])('with $removed gone, page $page shows $now', async ({ removed, page, after, now }) => {
  await firstPage('abcde', false);
  queue.showPage(page);
  queue.settle();
  queue.remove(removed);
  const { posts, ...state } = queue.state.get();
  expect(state).toMatchObject({ page: after, settled: after, movedUp: page - after });
  expect(posts?.[after]?.id).toBe(now);
});

test('feedback is waited for before the list is ranked again; what was sent away stays away', async () => {
  await firstPage('abcdefghi');
  let sent = () => {};
  queue.feedback('a', 'interested', Promise.resolve());
  expect(shown()).toBe('abcdefghi');
  queue.feedback('a', 'not_interested', new Promise<void>((resolve) => (sent = resolve)));
  expect(shown()).toBe('bcdefghi');
  await pass(1_000);
  expect(server.asks).toHaveLength(1);
  sent();
  await pass(0);
  await last().answer('axy');
  expect(shown()).toBe('bcxy');
});

test('back after a while, and on "refresh", the feed starts again from its top', async () => {
  await firstPage('abcdefghi');
  queue.showPage(4);
  await pass(30_000);
  queue.enter();
  expect(queue.state.get().refreshing).toBe(false);
  await pass(20_000);
  queue.enter();
  void queue.refresh();
  await pass(0);
  const asked = server.asks.filter(({ exclude }) => exclude === null);
  expect(asked).toHaveLength(2);
  const { listKey } = queue.state.get();
  await asked[1]!.fail();
  expect(queue.state.get()).toMatchObject({ page: 0, settled: 0, listKey: listKey + 1, refreshing: false });
  expect(shown()).toBe('abcdefghi');
});

test.each([
  ['has swiped on', () => queue.showPage(5), 5],
  ['has opened something', () => onTestFinished(noteOpenOnPost()), 4],
])('whoever %s before the new list comes, or fails to, keeps their voice', async (_, goOn, page) => {
  await firstPage('abcdefghi');
  queue.showPage(4);
  for (const settle of [(ask: Ask) => ask.answer('vwxyz'), (ask: Ask) => ask.fail()]) {
    await pass(50_000);
    queue.enter();
    await pass(0);
    const renewing = last();
    goOn();
    await settle(renewing);
    expect(queue.state.get()).toMatchObject({ page, listKey: 1, refreshing: false });
    expect(shown()).toBe('abcdefghi');
  }
  // The feed has got other topics.
  await firstPage('xyz');
  expect(shown()).toBe('xyz');
});

test('what is opened on a voice while a refresh takes its time stays open, also when that fails', async () => {
  await firstPage('abc');
  for (const settle of [(ask: Ask) => ask.answer('xyz'), (ask: Ask) => ask.fail()]) {
    void queue.refresh();
    await pass(0);
    const close = noteOpenOnPost();
    await settle(last());
    close();
    expect(queue.state.get()).toMatchObject({ listKey: 1, refreshing: false });
    expect(shown()).toBe('abc');
  }
});

test('the first answer goes on below an open comment, also when it comes after a refresh that failed', async () => {
  snaps.kept = records('abcdef');
  void queue.start('token');
  await pass(0);
  const first = last();
  void queue.refresh();
  await pass(0);
  await last().fail();
  onTestFinished(noteOpenOnPost());
  await first.answer('xyz');
  expect(shown()).toBe('abxyz');
});

test.each([
  ['is back', () => queue.enter()],
  ['refreshes', () => void queue.refresh()],
  ['refreshes and swipes on', () => (void queue.refresh(), queue.showPage(5))],
])('whoever %s gets the new list from its top', async (_, renew) => {
  await firstPage('abcdefghi');
  queue.showPage(4);
  await pass(50_000);
  renew();
  await pass(0);
  await last().answer('xyz');
  expect(shown()).toBe('xyz');
  expect(queue.state.get()).toMatchObject({ page: 0, refreshing: false });
});

test('a refresh that hangs doesn’t hold up the feed that is chosen meanwhile', async () => {
  await firstPage('abc');
  void queue.refresh();
  await pass(0);
  const hanging = last();
  void queue.choose('f1');
  await pass(0);
  await last().answer('vwxyz');
  expect(queue.state.get()).toMatchObject({ feed: 'f1', refreshing: false });
  void queue.refresh();
  await pass(0);
  await hanging.fail();
  expect(queue.state.get().refreshing).toBe(true);
  expect(shown()).toBe('vwxyz');
});
