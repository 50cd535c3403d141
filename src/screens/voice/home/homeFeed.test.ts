import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { PostView } from '#/api/postView';
import type { VoicePage, VoicePostRecord } from '#/contract/voice';
import type { StoryGroup } from '#/contract/stories';
import { retainOverlay } from '#/lib/overlayCount';
import { notifyVoicePublished } from '#/lib/posts/postEvents';
import { emitServerBack } from '#/lib/serverBack';
import { storiesShown } from '#/lib/stories/onShow';
import { createHomeFeed, homeRows, trayOf, type HomeFeed } from './homeFeed';

interface Ask {
  token: string;
  exclude: string[] | null;
  answer: (ids: string[], more?: boolean) => Promise<void>;
  fail: () => Promise<void>;
}

const server = vi.hoisted(() => ({
  asks: [] as Ask[],
  tray: vi.fn(async () => ({ groups: [] as StoryGroup[] })),
}));
const snaps = vi.hoisted(() => ({ kept: null as unknown, put: [] as string[][] }));
const tracker = vi.hoisted(() => ({
  flush: vi.fn(async () => {}),
  reset: vi.fn(),
  setShown: vi.fn(),
  dispose: vi.fn(),
}));
const settled = () => vi.advanceTimersByTimeAsync(0).then(() => undefined);
vi.mock('#/social', () => ({
  toPostView: (post: VoicePostRecord) => post,
  social: {
    feed: (token: string, _scope: string, _before: null, exclude: string[] | null) =>
      new Promise<VoicePage>((resolve, reject) => {
        server.asks.push({
          token,
          exclude,
          answer: (ids, more = true) => (resolve({ posts: posts(ids) as never, more }), settled()),
          fail: () => (reject(new Error('offline')), settled()),
        });
      }),
    storyTray: () => server.tray(),
  },
}));
vi.mock('#/lib/snaps', () => ({
  snapsLoaded: async () => undefined,
  getSnap: () => snaps.kept,
  putSnap: (_token: string, _name: string, value: PostView[]) => snaps.put.push(value.map(({ id }) => id)),
}));
vi.mock('#/lib/posts/feedTracker', () => ({ createFeedTracker: () => tracker }));

const sound = vi.hoisted(() => ({ plays: false, ended: () => {} }));
vi.mock('#/lib/voice/audio', () => ({
  isSounding: () => sound.plays,
  onSilence(listener: () => void) {
    sound.ended = listener;
    return () => undefined;
  },
}));
function play(on: boolean) {
  sound.plays = on;
  if (!on) sound.ended();
}
const rest = () => vi.advanceTimersByTimeAsync(1000);

const posts = (ids: string[]) => ids.map((id) => ({ id }) as PostView);
const numbered = (from: number, count: number) =>
  Array.from({ length: count }, (_, index) => String(from + index));

let feed: HomeFeed;
const shown = () => feed.state.get().posts?.map(({ id }) => id);

beforeEach(() => {
  vi.useFakeTimers();
  Object.assign(snaps, { kept: null, put: [] });
  server.asks.length = 0;
  feed = createHomeFeed();
});
afterEach(() => vi.useRealTimers());

async function load(token = 'ann', asked = false) {
  const loaded = feed.load(token, asked);
  await settled();
  return { ask: server.asks.at(-1)!, loaded };
}

test('the kept page stands until the first answer, and never comes after it', async () => {
  snaps.kept = posts(['old']);
  const { ask } = await load();
  expect(shown()).toEqual(['old']);
  const more = feed.loadMore();
  await settled();
  expect(server.asks.at(-1)!.exclude).toEqual(['old']);
  await server.asks.at(-1)!.answer(['next']);
  await more;
  expect(shown()).toEqual(['old', 'next']);
  await ask.answer(numbered(0, 20));
  expect(shown()).toEqual(numbered(0, 20));
  expect(snaps.put).toEqual([numbered(0, 15)]);
  expect(tracker.reset).toHaveBeenLastCalledWith(numbered(0, 20));
});

test('whoever has scrolled down in the list of the last visit keeps it until they are back at its top', async () => {
  snaps.kept = posts(['old', 'older']);
  const { ask } = await load();
  feed.noteTop(false);
  await ask.answer(['new']);
  await rest();
  expect(shown()).toEqual(['old', 'older']);
  // The next start begins with it all the same.
  expect(snaps.put).toEqual([['new']]);
  feed.noteTop(true);
  await rest();
  expect(shown()).toEqual(['new']);
});

test('a lost connection keeps what is there', async () => {
  const { ask } = await load();
  await ask.fail();
  expect(shown()).toEqual([]);
  await (await load()).ask.answer(['a'], false);
  await (await load()).ask.fail();
  expect(feed.state.get()).toMatchObject({
    posts: [{ id: 'a' }],
    more: false,
    // Later news from the server mustn't replace what is being read.
    missed: false,
    refreshKey: 1,
  });
});

test('a post that was taken out is not on show at the next start either', async () => {
  await (await load()).ask.answer(['a', 'b']);
  snaps.kept = posts(['a', 'b']);
  feed.remove('a');
  expect(snaps.put.at(-1)).toEqual(['b']);
});

test('pages follow without the posts that came before, also those that were taken out', async () => {
  await (await load()).ask.answer(numbered(0, 400));
  feed.remove('399');
  void feed.loadMore();
  void feed.loadMore();
  await settled();
  expect(server.asks).toHaveLength(2);
  expect(server.asks[1]!.exclude).toEqual(numbered(100, 300));
  await server.asks[1]!.answer(['399', '400']);
  expect(shown()).toEqual([...numbered(0, 399), '400']);
  void feed.loadMore();
  await settled();
  await server.asks[2]!.fail();
  void feed.loadMore();
  await settled();
  await server.asks[3]!.answer([]);
  expect(feed.state.get().more).toBe(false);
  await feed.loadMore();
  expect(server.asks).toHaveLength(4);
});

test('a new voice of one’s own comes on top, once nothing is open and nobody reads further down', async () => {
  const [one, two, three] = posts(['new', 'newer', 'newest']) as [PostView, PostView, PostView];
  await (await load()).ask.answer(['a', 'b']);
  feed.noteTop(false);
  const close = retainOverlay();
  notifyVoicePublished(one);
  feed.noteTop(true);
  expect(shown()).toEqual(['a', 'b']);
  const leave = storiesShown();
  close();
  expect(shown()).toEqual(['a', 'b']);
  leave();
  expect(shown()).toEqual(['new', 'a', 'b']);

  feed.noteTop(false);
  notifyVoicePublished(two);
  notifyVoicePublished(three);
  feed.remove('newest');
  expect(shown()).toEqual(['new', 'a', 'b']);
  await (await load()).ask.answer(['c', 'newer']);
  feed.noteTop(true);
  await rest();
  expect(shown()).toEqual(['c', 'newer']);
});

test('a first page waits for an open sheet; voices of one’s own that come meanwhile stay, and an older page doesn’t follow', async () => {
  await (await load()).ask.answer(['a', 'b']);
  const close = retainOverlay();
  await (await load()).ask.answer(['old', 'a']);
  await (await load()).ask.answer(['c', 'a']);
  const [one, two] = posts(['one', 'two']) as [PostView, PostView];
  notifyVoicePublished(one);
  notifyVoicePublished(two);
  await rest();
  expect(shown()).toEqual(['a', 'b']);
  close();
  await rest();
  expect(shown()).toEqual(['two', 'one', 'c', 'a']);
});

test('a first page waits for the voice that plays in the list, and for a reader to come back to its top', async () => {
  await (await load()).ask.answer(['a', 'b']);
  play(true);
  await (await load()).ask.answer(['c']);
  // The next voice takes its place.
  play(false);
  play(true);
  await rest();
  feed.noteTop(false);
  play(false);
  await rest();
  expect(shown()).toEqual(['a', 'b']);
  tracker.flush.mockClear();
  tracker.reset.mockClear();
  feed.noteTop(true);
  await rest();
  expect(shown()).toEqual(['c']);
  // The voices that were heard meanwhile count.
  expect(tracker.flush).toHaveBeenCalledExactlyOnceWith(true);
  expect(tracker.flush).toHaveBeenCalledBefore(tracker.reset);

  // Whoever pulls the list wants the new one.
  play(true);
  await (await load('ann', true)).ask.answer(['pulled']);
  expect(shown()).toEqual(['pulled']);

  feed.setShown(false);
  await (await load()).ask.answer(['d']);
  expect(shown()).toEqual(['d']);
  feed.setShown(true);
  await (await load()).ask.answer(['e']);
  await (await load('bo')).ask.answer(['for bo']);
  play(false);
  await rest();
  expect(shown()).toEqual(['for bo']);
});

test('a voice that was published while the first page was on its way comes with it', async () => {
  const { ask } = await load();
  notifyVoicePublished(posts(['new'])[0]!);
  await ask.answer(['a']);
  expect(shown()).toEqual(['new', 'a']);
});

test('posts have grown older when the list is shown again, and no card whose age reads the same is drawn anew', async () => {
  await (await load()).ask.answer(['a', 'b', 'c']);
  const [minutes, now] = [60, Date.now() / 1000];
  feed.state.set((held) => ({
    ...held,
    posts: [
      { id: 'a', minutesAgo: 0, createdAt: now },
      { id: 'b', minutesAgo: 120, createdAt: now - 120 * minutes },
      { id: 'kept by an older app', minutesAgo: 0 },
    ] as PostView[],
  }));
  const before = feed.state.get().posts!;
  feed.renewAges();
  expect(feed.state.get().posts).toBe(before);
  vi.advanceTimersByTime(17 * minutes * 1000);
  feed.renewAges();
  const [first, ...others] = feed.state.get().posts!;
  expect(first).toEqual({ ...before[0], minutesAgo: 17 });
  others.forEach((post, at) => expect(post).toBe(before[at + 1]));
});

test('an answer for an account that was left changes nothing', async () => {
  const { ask } = await load('ann');
  const { ask: next } = await load('bo');
  await ask.answer(['for ann']);
  expect(shown()).toBeUndefined();
  await next.answer(['for bo']);
  expect(shown()).toEqual(['for bo']);
});

test.each([
  [[], []],
  [
    ['a', 'b'],
    ['a', 'b', 'suggested'],
  ],
  [
    ['a', 'b', 'c', 'd'],
    ['a', 'b', 'c', 'suggested', 'd'],
  ],
])('people stand among %j as %j', (ids, keys) =>
  expect(homeRows(posts(ids)).map(({ key }) => key)).toEqual(keys),
);

test('the user’s own place comes first, also without a story', () => {
  const group = (username: string, name: string, items = [{}]) =>
    ({ author: { user_id: username, username, name }, items, seen: true }) as StoryGroup;
  const me = { user_id: 'me', name: '', username: 'me' };
  const face = { avatarKind: null, avatarRef: null };
  const tray = trayOf([group('ann', ''), group('me', 'Me'), group('bo', 'Bo')], me, face);
  expect(tray.entries.map(({ name }) => name)).toEqual(['You', 'ann', 'Bo']);
  expect(tray.own?.author.username).toBe('me');
  expect(trayOf([group('me', 'Me', [])], me, face).own).toBeNull();
});

test('the row of stories stays as it is for as long as one of them is on show', async () => {
  await (await load()).ask.answer(['1']);
  const leave = storiesShown();
  const groups = [{ author: { username: 'bo' }, items: [{}] }] as StoryGroup[];
  server.tray.mockResolvedValueOnce({ groups });
  const loaded = feed.loadStories();
  await settled();
  expect(feed.state.get().groups).toEqual([]);
  leave();
  await loaded;
  expect(feed.state.get().groups).toBe(groups);
});

test('an older answer that comes late doesn’t bring back the stories of before', async () => {
  await (await load()).ask.answer(['1']);
  const before = [{ author: { username: 'bo' }, items: [{}] }] as StoryGroup[];
  const after: StoryGroup[] = [];
  let late = (_: { groups: StoryGroup[] }) => {};
  server.tray.mockReturnValueOnce(new Promise((resolve) => (late = resolve)));
  const first = feed.loadStories();
  server.tray.mockResolvedValueOnce({ groups: after });
  await feed.loadStories();
  late({ groups: before });
  await first;
  expect(feed.state.get().groups).toBe(after);
});

test('what could not be loaded says so, and comes once the server is back', async () => {
  const groups = [{ author: { username: 'bo' }, items: [{}] }] as StoryGroup[];
  server.tray.mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce({ groups });
  const { ask } = await load();
  emitServerBack();
  await settled();
  expect(server.asks).toHaveLength(1);
  await ask.fail();
  expect(feed.state.get()).toMatchObject({ posts: [], groups: [], missed: true });
  await feed.loadMore();
  expect(server.asks).toHaveLength(1);

  emitServerBack();
  emitServerBack();
  await settled();
  expect(server.asks).toHaveLength(2);
  await server.asks[1]!.answer(['new']);
  expect(feed.state.get()).toMatchObject({ groups, missed: false, refreshKey: 1 });
  expect(shown()).toEqual(['new']);

  void feed.loadMore();
  await settled();
  await server.asks[2]!.fail();
  server.tray.mockRejectedValueOnce(new Error('offline'));
  await feed.loadStories();
  expect(feed.state.get().groups).toBe(groups);
  emitServerBack();
  await settled();
  await server.asks[3]!.answer(['more']);
  expect(shown()).toEqual(['new', 'more']);
});
