import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createProgress } from './progress';

// In tests animations end at once, unless they are told otherwise before they load.
vi.hoisted(() => {
  process.env.NODE_ENV = 'production';
  globalThis.requestAnimationFrame = (draw) => setTimeout(() => draw(Date.now()), 10) as never;
  globalThis.cancelAnimationFrame = (frame) => clearTimeout(frame);
});

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('a held story goes on where it stopped', () => {
  const progress = createProgress();
  const ended = vi.fn();
  const hold = progress.play(5_000, ended);
  vi.advanceTimersByTime(2_500);
  hold();
  vi.advanceTimersByTime(60_000);
  expect(ended).not.toHaveBeenCalled();
  progress.play(5_000, ended);
  vi.advanceTimersByTime(2_300);
  expect(ended).not.toHaveBeenCalled();
  vi.advanceTimersByTime(400);
  expect(ended).toHaveBeenCalledTimes(1);
});
