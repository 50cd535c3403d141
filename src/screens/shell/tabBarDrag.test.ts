import { beforeEach, expect, test, vi } from 'vitest';
import { createTabBubble } from './tabBarDrag';

const W = 70;
const chosen: number[] = [];
let bubble: ReturnType<typeof createTabBubble>;
const at = () => (bubble.x as unknown as { __getValue(): number }).__getValue();
const finger = (pageX: number, pageY = 0) => ({ pageX, pageY });

beforeEach(() => {
  vi.useFakeTimers();
  chosen.length = 0;
  bubble = createTabBubble();
  bubble.attach({ choose: (slot) => chosen.push(slot), onMoving: () => undefined });
  bubble.setWidth(W);
  bubble.moveTo(1);
  return () => vi.useRealTimers();
});

test('the bubble’s first place isn’t animated', () => expect(at()).toBe(W));

test.each([
  ['a tap chooses the slot under the finger', 3.2 * W, [], 3],
  ['a swipe up from the bar too', 0.5 * W, [finger(4, -20)], 0],
  ['a drag chooses the nearest slot', 1.5 * W, [finger(1.7 * W)], 3],
  ['a drag past the end stays in the bar', 1.5 * W, [finger(9 * W)], 4],
  ['a drag past the beginning too', 1.5 * W, [finger(-9 * W)], 0],
])('%s', (_, down, moves, slot) => {
  bubble.touch(down, finger(0));
  for (const move of moves) bubble.drag(move);
  expect(at()).toBeGreaterThanOrEqual(0);
  expect(at()).toBeLessThanOrEqual(4 * W);
  bubble.release();
  expect(chosen).toEqual([slot]);
});

test('a touch that the system takes away chooses nothing', () => {
  bubble.touch(1.5 * W, finger(0));
  bubble.drag(finger(2 * W));
  bubble.cancel();
  expect(chosen).toEqual([]);
});
