import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { FeedEvent } from '#/contract/voice';
import { createFeedTracker, currentSid, type FeedTracker } from './feedTracker';

const wire = vi.hoisted(() => ({
  batches: [] as { events: FeedEvent[]; sid: string; feedId: string | null; source?: string }[],
  views: [] as string[],
  leave: () => {},
  activity: 'active',
}));
vi.mock('#/social', () => ({
  social: {
    feedEvents: async (_token: string, events: FeedEvent[], sid: string, feedId: null, source?: string) =>
      void wire.batches.push({ events, sid, feedId, source }),
    postView: async (_token: string, id: string) => void wire.views.push(id),
  },
}));
vi.mock('#/platform/appState', () => ({
  activity: () => wire.activity,
  onActivity: (listener: (now: string) => void) => {
    wire.leave = () => listener('background');
    return () => (wire.leave = () => {});
  },
}));

const ROW = 300;
const VIEWPORT = 600;
let tracker: FeedTracker;
const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);
const scrollTo = (y: number) => tracker.onScroll({ nativeEvent: { contentOffset: { y } } });
const sent = () => wire.batches.flatMap(({ events }) => events);

/** Rows of one height under each other, the first two on screen. */
function lay(ids: string[], mine = '') {
  ids.forEach((id, index) => tracker.setLayout(id, index * ROW, ROW, index, id === mine));
}

beforeEach(() => {
  vi.useFakeTimers({ now: 1_700_000_000_000 });
  Object.assign(wire, { batches: [], views: [] });
  tracker = createFeedTracker(() => 'token', undefined, 'home');
  tracker.setViewport(VIEWPORT);
});
afterEach(() => {
  tracker.dispose();
  vi.useRealTimers();
});

test('a post that left the screen is told of once, one that stays only at the end', async () => {
  lay(['a', 'b', 'c']);
  await wait(1060);
  scrollTo(ROW / 2 + 1);
  await wait(60);
  await tracker.flush();
  expect(wire.batches).toEqual([
    {
      sid: expect.any(String),
      feedId: null,
      source: 'home',
      events: [{ post_id: 'a', dwell_s: 1.1, listen_fraction: 0, replays: 0, actions: [], position: 0 }],
    },
  ]);
  await wait(1000);
  scrollTo(0);
  await wait(1000);
  wire.leave();
  expect(sent().map(({ post_id }) => post_id)).toEqual(['a', 'b', 'c']);
  tracker.reset(['a']);
  await wait(1000);
  tracker.dispose();
  expect(sent().at(-1)).toMatchObject({ post_id: 'a', dwell_s: 0.9 });
});

test.each([
  ['half of it', 150, true],
  ['less than half of it', 151, false],
])('%s on screen', async (_name, offset, counts) => {
  lay(['a']);
  scrollTo(offset);
  await wait(1000);
  await tracker.flush(true);
  expect(sent()).toHaveLength(counts ? 1 : 0);
});

test('a post higher than the screen counts when it fills the screen', async () => {
  tracker.setLayout('a', 0, 3 * VIEWPORT, 0, false);
  scrollTo(VIEWPORT);
  await wait(1000);
  await tracker.flush(true);
  expect(sent()).toHaveLength(1);
});

test('a glance is worth nothing without an action or a sound', async () => {
  lay(['a', 'b']);
  await wait(310);
  tracker.act('b', 'like');
  tracker.act('b', 'like');
  tracker.act('b', 'save');
  await tracker.flush(true);
  expect(sent()).toMatchObject([{ post_id: 'b', dwell_s: 0.3, actions: ['like', 'save'] }]);
  tracker.act('a', 'like');
  await wait(1000);
  await tracker.flush(true);
  expect(sent()).toHaveLength(1);
});

test.each([
  { heard: [0.95, 0.1], replays: 1, most: 0.95 },
  { heard: [0.95, 0.7], replays: 0, most: 0.95 },
  { heard: [0.2, 0.1], replays: 0, most: 0.2 },
  { heard: [1, 0.05, 0.96, 0.1], replays: 2, most: 1 },
  { heard: [1.2], replays: 0, most: 1 },
])('heard up to $heard: $replays replays', async ({ heard, replays, most }) => {
  lay(['a']);
  tracker.listen('a', 0.99);
  await wait(100);
  for (const fraction of heard) tracker.listen('a', fraction);
  await tracker.flush(true);
  expect(sent()).toMatchObject([{ replays, listen_fraction: most }]);
  expect(wire.views).toHaveLength(replays);
});

test('three seconds on screen earn a view, each time anew, one of the own posts as well', async () => {
  lay(['mine', 'b'], 'mine');
  tracker.act('mine', 'like');
  await wait(2900);
  expect(wire.views).toEqual([]);
  await wait(4000);
  expect(wire.views).toEqual(['mine', 'b']);
  scrollTo(ROW);
  await wait(600);
  scrollTo(0);
  await wait(3600);
  expect(wire.views).toEqual(['mine', 'b', 'mine']);
  await tracker.flush(true);
  expect(sent().map(({ post_id }) => post_id)).toEqual(['b']);
});

test('a post that was taken out of the list is no longer on screen', async () => {
  lay(['a', 'b']);
  await wait(1060);
  tracker.setLayout('a', -Infinity, 1, 0, false);
  await wait(3000);
  await tracker.flush(true);
  expect(sent()).toMatchObject([
    { post_id: 'a', dwell_s: 1.1 },
    { post_id: 'b', dwell_s: 4 },
  ]);
  expect(wire.views).toEqual(['b']);
});

test('nobody sees a hidden list or a tab behind another one, and a stay in it goes on when it is back', async () => {
  tracker.setShown(false);
  lay(['a']);
  await wait(20_000);
  wire.activity = 'background';
  tracker.setShown(true);
  await wait(20_000);
  expect(wire.views).toEqual([]);
  wire.activity = 'active';
  await wait(500);
  await wait(2060);
  tracker.listen('a', 0.2);
  tracker.setShown(false);
  await wait(20_000);
  expect([wire.views, sent()]).toEqual([[], []]);
  tracker.setShown(true);
  await wait(1060);
  tracker.listen('a', 0.6);
  await tracker.flush(true);
  expect(wire.views).toEqual([]);
  expect(sent()).toMatchObject([{ post_id: 'a', dwell_s: 3.1, listen_fraction: 0.6 }]);
  await wait(3000);
  tracker.setShown(false);
  await wait(1000);
  tracker.setShown(true);
  await wait(5000);
  expect(wire.views).toEqual(['a']);
});

test('what is skipped stays out until the list is loaded afresh', async () => {
  lay(['a', 'b']);
  tracker.skip('b');
  await wait(1000);
  tracker.skip('a');
  await tracker.flush(true);
  expect(sent()).toEqual([]);
  tracker.reset(['a', 'b']);
  await wait(1000);
  await tracker.flush(true);
  expect(sent()).toHaveLength(2);
});

test('three posts that are done go out early, and never more than fifty at once', async () => {
  tracker.setViewport(60 * ROW);
  lay(Array.from({ length: 60 }, (_, index) => `post ${index}`));
  await wait(1000);
  scrollTo(3 * ROW);
  await wait(60);
  expect(sent()).toHaveLength(3);
  scrollTo(60 * ROW);
  await wait(60);
  await tracker.flush(true);
  expect(sent()).toHaveLength(53);
});

test('all lists share a listening id until nothing was told for 45 minutes', () => {
  const first = currentSid();
  vi.advanceTimersByTime(45 * 60_000);
  expect(currentSid()).toBe(first);
  vi.advanceTimersByTime(45 * 60_000 + 1);
  expect(currentSid()).not.toBe(first);
});
