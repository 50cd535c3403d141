import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { PostView } from '#/api/postView';
import { createStore } from '#/lib/store';
import { createReelPager, type ReelPager, type ScrollEvent } from './reelPager';
import type { ReelQueue, ReelState } from './reelQueue';
import type * as Paging from './useReelPaging';

const state = createStore({} as ReelState);
const change = (next: Partial<ReelState>) => state.set((held) => ({ ...held, ...next }));
const queue = {
  state,
  tracker: { onScroll: vi.fn() },
  noteScroll: vi.fn(),
  showPage: (page: number) => change({ page }),
  settle: () => change({ settled: state.get().page }),
} as unknown as ReelQueue;
const scrollToOffset = vi.fn();
let pager: ReelPager;

beforeEach(() => {
  vi.useFakeTimers();
  scrollToOffset.mockReset();
  state.set({ posts: [{}, {}, {}] as PostView[], page: 0, settled: 0, refreshing: false } as ReelState);
  pager = createReelPager(queue);
  pager.attach({ scrollToOffset } as unknown as Parameters<ReelPager['attach']>[0]);
  pager.setHeight(800);
});
afterEach(() => vi.useRealTimers());

const at = (y: number) => ({ nativeEvent: { contentOffset: { y } } }) as ScrollEvent;
const place = () => [state.get().page, state.get().settled];

test('a long way down the phone still brings the list to rest on whole pages', async () => {
  const { pageTops } = (await import('./useReelPaging.ts' as string)) as typeof Paging;
  for (const density of [1.5, 2, 2.625, 2.75, 3.5]) {
    const rests = pageTops(300, 691, density).map((top) => Math.trunc(top * density));
    expect(rests).toEqual(rests.map((_, index) => Math.round(index * 691 * density)));
  }
});

test('the next page takes over once most of it is seen, and settles when the list rests', () => {
  pager.dragStart();
  pager.onScroll(at(630));
  expect(place()).toEqual([0, 0]);
  pager.onScroll(at(650));
  expect(place()).toEqual([1, 0]);
  vi.advanceTimersByTime(1_000);
  expect(place()).toEqual([1, 0]);
  pager.dragEnd();
  vi.advanceTimersByTime(160);
  expect(place()).toEqual([1, 1]);
  expect(scrollToOffset).toHaveBeenCalledExactlyOnceWith({ offset: 800, animated: true });
});

test('beyond the last voice the last one stays on show', () => {
  pager.momentumEnd(at(2400));
  expect(state.get().page).toBe(2);
  change({ posts: [{}, {}, {}, {}] as PostView[] });
  pager.look();
  vi.advanceTimersByTime(160);
  expect(place()).toEqual([3, 3]);
});

test('with another height, or posts gone from above, the same voice stays in place', () => {
  pager.momentumEnd(at(1600));
  pager.setHeight(700);
  expect(scrollToOffset).toHaveBeenLastCalledWith({ offset: 1400, animated: false });
  pager.moveUp(1);
  expect(scrollToOffset).toHaveBeenLastCalledWith({ offset: 700, animated: false });
});

test('steps that follow each other quickly add up, up to the page after the last voice', () => {
  const goals = () => scrollToOffset.mock.calls.map(([to]) => (to as { offset: number }).offset / 800);
  pager.step(1);
  pager.onScroll(at(200));
  pager.step(1);
  expect(goals()).toEqual([1, 2]);
  pager.onScroll(at(1600));
  vi.advanceTimersByTime(160);
  pager.step(1);
  pager.step(1);
  expect(goals()).toEqual([1, 2, 3, 3]);
  pager.step(-1);
  expect(goals().at(-1)).toBe(2);
});
