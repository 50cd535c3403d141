import { beforeEach, expect, test, vi } from 'vitest';
import { createScrollGuard } from './scrollGuard';
import { createTapGate } from './tapGate';

beforeEach(() => {
  vi.useFakeTimers();
  return () => void vi.useRealTimers();
});

test('a list that jumps by itself is put back; a hand, and the screen’s own scrolls, go where they want', () => {
  const put: number[] = [];
  const guard = createScrollGuard((offset) => put.push(offset));
  guard.touched();
  guard.moved(400);
  vi.advanceTimersByTime(1_000);
  expect([guard.moved(10), put, guard.offset()]).toEqual([false, [400], 400]);
  expect(guard.moved(340)).toBe(true);
  guard.drag(true);
  expect([guard.moved(0), guard.isAtNewest()]).toEqual([true, true]);
  guard.moved(300);
  guard.drag(false);
  // The flick after it.
  vi.advanceTimersByTime(150);
  guard.moved(200);
  vi.advanceTimersByTime(150);
  expect(guard.moved(20)).toBe(true);
  vi.advanceTimersByTime(300);
  guard.moved(300);
  guard.own();
  vi.advanceTimersByTime(800);
  expect(guard.moved(0)).toBe(true);
});

test('two taps like; one alone does what it was for, a moment later', () => {
  const done: string[] = [];
  const gate = createTapGate(() => done.push('like'));
  const open = () => void done.push('open');
  gate.tap(open);
  vi.advanceTimersByTime(200);
  gate.tap(open);
  vi.advanceTimersByTime(1_000);
  expect(done).toEqual(['like']);
  gate.tap(open);
  vi.advanceTimersByTime(300);
  gate.tap(open);
  vi.advanceTimersByTime(1_000);
  expect(done).toEqual(['like', 'open', 'like']);
  // The clock is set back by an hour between two taps that have nothing to do with each other.
  gate.tap(open);
  vi.advanceTimersByTime(1_000);
  vi.setSystemTime(Date.now() - 3_600_000);
  gate.tap(open);
  vi.advanceTimersByTime(1_000);
  expect(done.slice(3)).toEqual(['open', 'open']);
});

test('two quick taps like also where a busy phone hears late of the second one', () => {
  const like = vi.fn();
  const gate = createTapGate(like);
  gate.tap(undefined, 1_000);
  vi.advanceTimersByTime(500);
  gate.tap(undefined, 1_120);
  expect(like).toHaveBeenCalledOnce();
});
