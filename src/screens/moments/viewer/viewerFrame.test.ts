import { expect, test } from 'vitest';
import { frameFor, startFor } from './viewerFrame';

const window = { width: 390, height: 845 };

test('a tall video fills the window, a squarer photo stands whole between bands', () => {
  const tall = frameFor(window, 9 / 16);
  expect(tall.height).toBeCloseTo(845);
  expect(tall.width).toBeCloseTo(475.3, 1);
  expect(frameFor(window, 0.8)).toEqual({ width: 390, height: 487.5 });
});

test('the frame begins over its card', () => {
  const frame = frameFor(window, 0.8);
  const card = { x: 10, y: 100, w: 312, h: 390 };
  expect(startFor(window, frame, 0.8, card)).toEqual({ scale: 0.8, dx: -29, dy: -127.5 });
  // Cut to another shape, it is covered.
  expect(startFor(window, frame, 0.8, { ...card, w: 390 }).scale).toBe(1);
  expect(startFor(window, frame, 0.8, null)).toEqual({ scale: 1, dx: 0, dy: 0 });
});
