import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import type { VideoPlayer } from '#/platform/video';
import { emitServerBack } from '../serverBack';
import { createClipPool, type Claimant, type ClipPool, type Grant } from './clipPool';

const player = () =>
  ({ pause: vi.fn(), replace: vi.fn(), on: vi.fn(), muted: false, loop: false }) as unknown as VideoPlayer;
const claimant = (): Claimant => ({ set: vi.fn() });

let one: VideoPlayer, two: VideoPlayer, pool: ClipPool;
beforeEach(() => {
  [one, two] = [player(), player()];
  pool = createClipPool([one, two]);
});

/** Takes and claims. */
function show(address: string) {
  const granted = pool.take(address)!;
  const mine = claimant();
  pool.claim(granted.player, mine);
  return { ...granted, mine };
}

test('the next video is loaded silently, and its card finds it ready', () => {
  const first = show('a');
  pool.setWant('a', 'b');
  expect(two.muted).toBe(true);
  expect(two.replace).toHaveBeenCalledExactlyOnceWith('b');
  expect(pool.take('b')).toEqual({ player: two, ready: true });
  expect(first.ready).toBe(false);
});

test('while a card waits nothing is loaded ahead, and the newest request is served first', () => {
  const first = show('a');
  show('b');
  const claim = (granted: Grant) => pool.claim(granted.player, claimant());
  const [third, fourth] = [vi.fn(claim), vi.fn(claim)];
  expect(pool.take('c', third)).toBeNull();
  expect(pool.take('d', fourth)).toBeNull();
  pool.setWant('d', 'e');
  pool.release(first.player, first.mine);
  expect(fourth).toHaveBeenCalledExactlyOnceWith({ player: one, ready: false });
  expect(pool.holds(one, 'd')).toBe(true);
  expect(third).not.toHaveBeenCalled();
});

test('two cards with one video share its player; the newest drives it', () => {
  const first = show('a');
  const second = show('a');
  expect(second.player).toBe(first.player);
  expect(first.mine.set).toHaveBeenLastCalledWith(false);
  expect(second.mine.set).toHaveBeenLastCalledWith(true);
  vi.mocked(one.pause).mockClear();
  pool.release(one, second.mine);
  expect(one.pause).not.toHaveBeenCalled();
  expect(first.mine.set).toHaveBeenLastCalledWith(true);
  pool.release(one, first.mine);
  expect(one.pause).toHaveBeenCalled();
});

test('a player that failed to load holds nothing', () => {
  vi.mocked(one.replace).mockImplementationOnce(() => {
    throw new Error('gone');
  });
  pool.take('a');
  expect(pool.holds(one, 'a')).toBe(false);
});

test('a video that the connection lost is loaded again, unless another one took its place', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const [, tell] = vi.mocked(one.on<'statusChange'>).mock.calls[0]!;
  const loads = () => vi.mocked(one.replace).mock.calls.flat();
  const first = show('a');
  tell({ status: 'error' });
  vi.advanceTimersByTime(2000);
  expect(loads()).toEqual(['a', 'a']);
  tell({ status: 'loading' });
  tell({ status: 'error' });
  emitServerBack();
  expect(loads()).toEqual(['a', 'a', 'a']);
  tell({ status: 'error' });
  pool.release(one, first.mine);
  show('b');
  show('c');
  vi.advanceTimersByTime(60_000);
  expect(loads()).toEqual(['a', 'a', 'a', 'c']);
});
