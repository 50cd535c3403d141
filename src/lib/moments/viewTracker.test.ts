import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { MomentFeedEvent, MomentPost } from '#/contract/moments';
import { social } from '#/social';
import { createVisualFeedTracker, type VisualFeedTracker } from './viewTracker';

const activity = vi.hoisted(() => ({ tell: (_: 'active' | 'background') => {} }));
vi.mock('#/platform/appState', () => ({
  onActivity(listener: typeof activity.tell) {
    activity.tell = listener;
    return () => {};
  },
}));
vi.mock('#/social', () => ({ social: { visualFeedEvents: vi.fn(async () => ({})) } }));

const moment = (id: string, more: Partial<MomentPost> = {}) =>
  ({ id, mine: false, media_kind: 'image', ...more }) as MomentPost;
const photo = moment('photo');
const video = moment('video', { media_kind: 'video' });

let tracker: VisualFeedTracker;
beforeEach(() => {
  vi.useFakeTimers();
  vi.mocked(social.visualFeedEvents).mockClear();
  tracker = createVisualFeedTracker(() => 'token');
});
afterEach(() => {
  tracker.dispose();
  vi.useRealTimers();
});

function show(item: MomentPost, ms: number) {
  tracker.onViewableItemsChanged({ changed: [{ item, isViewable: true }] });
  vi.advanceTimersByTime(ms);
  tracker.onViewableItemsChanged({ changed: [{ item, isViewable: false }] });
}
async function told(): Promise<MomentFeedEvent[]> {
  await tracker.send();
  return vi.mocked(social.visualFeedEvents).mock.calls.flatMap(([, events]) => events);
}

test('the first look counts however short, a later one only when it is long enough and some time has passed', async () => {
  show(photo, 40);
  show(photo, 5_000);
  vi.advanceTimersByTime(10_000);
  show(photo, 1_000);
  show(photo, 1_500);
  show(moment('own', { mine: true }), 5_000);
  expect(await told()).toMatchObject([
    { post_id: 'photo', event_type: 'view', source: 'foryou', dwell_ms: 40, watch_ms: 40 },
    { post_id: 'photo', dwell_ms: 1_500, watch_ms: 1_500 },
  ]);
});

test('a video that begins again is a replay; only what was played counts as watched', async () => {
  tracker.onViewableItemsChanged({ changed: [{ item: video, isViewable: true }] });
  for (const time of [0, 2, 7, 9.5, 0.2]) tracker.progress('video', time / 10, time, 10);
  tracker.onViewableItemsChanged({ changed: [{ item: video, isViewable: false }] });
  const [replay, view] = await told();
  expect(replay).toEqual({ post_id: 'video', event_type: 'replay', watch_fraction: 1 });
  // 2 s, none for the jump to 7 and none for the step of 2.5, and 0.7 s over the end.
  expect(view).toMatchObject({ event_type: 'view', watch_fraction: 1, watch_ms: 2_700 });
});

test('time in the background is no visit, and a list loaded afresh begins anew', async () => {
  tracker.onViewableItemsChanged({ changed: [{ item: photo, isViewable: true }] });
  vi.advanceTimersByTime(300);
  activity.tell('background');
  vi.advanceTimersByTime(60_000);
  activity.tell('active');
  vi.advanceTimersByTime(200);
  await tracker.reset();
  vi.advanceTimersByTime(100);
  tracker.onViewableItemsChanged({ changed: [{ item: photo, isViewable: false }] });
  expect((await told()).map(({ dwell_ms }) => dwell_ms)).toEqual([300, 100]);
});

test('time in another tab belongs to no visit, and a hidden list begins none', async () => {
  tracker.setShown(false);
  tracker.onViewableItemsChanged({ changed: [{ item: photo, isViewable: true }] });
  vi.advanceTimersByTime(60_000);
  activity.tell('background');
  activity.tell('active');
  expect(await told()).toEqual([]);
  tracker.setShown(true);
  vi.advanceTimersByTime(300);
  tracker.setShown(false);
  vi.advanceTimersByTime(60_000);
  tracker.setShown(true);
  vi.advanceTimersByTime(200);
  tracker.setShown(false);
  vi.advanceTimersByTime(60_000);
  activity.tell('background');
  expect((await told()).map(({ dwell_ms }) => dwell_ms)).toEqual([500]);
});

test.each([
  ['a night’s sleep of the computer', 8 * 3_600_000, 35_000],
  ['a clock that is set back', -3_600_000, 20_000],
])('%s isn’t watched', async (_, jump, dwell_ms) => {
  tracker.onViewableItemsChanged({ changed: [{ item: photo, isViewable: true }] });
  vi.advanceTimersByTime(15_000);
  vi.setSystemTime(Date.now() + jump);
  vi.advanceTimersByTime(20_000);
  tracker.onViewableItemsChanged({ changed: [{ item: photo, isViewable: false }] });
  expect(await told()).toMatchObject([{ dwell_ms, watch_ms: dwell_ms }]);
});

test('events leave in batches of 50, those of a failed one are given up', async () => {
  vi.mocked(social.visualFeedEvents).mockRejectedValueOnce(new Error('offline'));
  let answer = () => {};
  vi.mocked(social.visualFeedEvents).mockImplementationOnce(
    () => new Promise((_, reject) => (answer = () => reject(new Error('offline')))),
  );
  for (let at = 0; at < 120; at += 1) tracker.act(moment(`p${at}`), 'profile');
  await vi.advanceTimersByTimeAsync(0);
  answer();
  await tracker.send();
  const sizes = vi.mocked(social.visualFeedEvents).mock.calls.map(([, events]) => events.length);
  expect(sizes).toEqual([1, 50, 50, 19]);
});
