// @vitest-environment happy-dom
import { act, useEffect } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { FeedEvent, VoicePostRecord } from '#/contract/voice';
import type { ScrollEvent } from './reelPager';
import { useReelQueue } from './useReelQueue';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
/**
 * What the mocked server answers and what it was told. The mocks read this object at each call, so
 * a test can change the next feed or its delay midway.
 */
const wire = vi.hoisted(() => ({ next: '', takesMs: 0, views: [] as string[], heard: [] as FeedEvent[] }));
vi.mock('#/social', () => ({
  social: {
    async feed() {
      if (wire.takesMs > 0) await new Promise((go) => setTimeout(go, wire.takesMs));
      return { posts: records(wire.next), more: true };
    },
    feedEvents: async (_token: string, events: FeedEvent[]) => void wire.heard.push(...events),
    postView: async (_token: string, id: string) => void wire.views.push(id),
  },
}));
vi.mock('#/lib/snaps', () => ({ snapsLoaded: async () => undefined, getSnap: () => null, putSnap: vi.fn() }));
vi.mock('#/lib/voice/audio', () => ({ preloadUri: vi.fn(), stopActivePlayback: vi.fn() }));

/** One post for each letter. */
function records(letters: string): VoicePostRecord[] {
  return Array.from(letters, (id) => ({ id, author: { username: 'ana' }, created_at: 0 }) as VoicePostRecord);
}

const HEIGHT = 800;
let reel: ReturnType<typeof useReelQueue>;
function Reel() {
  const held = useReelQueue('token', true, HEIGHT);
  useEffect(() => {
    // Runs after every render, so the tests reach the latest state and not that of the first
    // render.
    reel = held;
  });
  return null;
}

let root: Root;
beforeEach(async () => {
  vi.useFakeTimers();
  // Fills the same object afresh, since the mocks hold on to it; new arrays keep the tests apart.
  Object.assign(wire, { next: 'abcdefgh', takesMs: 0, views: [], heard: [] });
  root = createRoot(document.createElement('div'));
  await act(async () => root.render(<Reel />));
  // Lets the first feed arrive before a test begins.
  await pass(0);
});
afterEach(() => {
  act(() => root.unmount());
  vi.useRealTimers();
});

const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
const scrollTo = (page: number) =>
  act(async () =>
    reel.pager.onScroll({ nativeEvent: { contentOffset: { y: page * HEIGHT } } } as ScrollEvent),
  );

// One second on the fourth post is too short for a view; after the refresh only the new first post
// stays on show long enough.
test('a list that starts again counts its first post as seen, not the one at the old place', async () => {
  await scrollTo(3);
  await pass(1_000);
  wire.next = 'klmno';
  await act(() => reel.queue.refresh());
  await pass(4_000);
  expect(wire.views).toEqual(['k']);
});

test('posts that another ranking has replaced are seen by nobody', async () => {
  wire.next = 'wxyz';
  await scrollTo(1);
  await pass(1_000);
  // The feed that comes in after the swipe keeps a to c and replaces the rest, so w now stands at
  // page 3, where d was.
  expect(reel.state.posts?.map(({ id }) => id).join('')).toBe('abcwxyz');
  await scrollTo(3);
  await pass(4_000);
  expect(wire.views).toEqual(['w']);
});

test('whoever is back and swipes on before the new list is there hasn’t skipped the voice that they had heard', async () => {
  const { queue } = reel;
  await pass(1_000);
  queue.tracker.listen('a', 1);
  queue.tracker.setShown(false);
  await pass(50_000);
  // The feed now needs five seconds, so the swipe one second after the return still meets the old
  // list.
  wire.takesMs = 5_000;
  act(() => queue.enter());
  queue.tracker.setShown(true);
  await pass(1_000);
  await scrollTo(1);
  await pass(20_000);
  // The arrays must be equally long, so a second event for the same voice would fail here.
  expect(wire.heard).toMatchObject([{ post_id: 'a', listen_fraction: 1 }]);
});
