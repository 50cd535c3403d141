/*
 * Checks `measureInFrame` with objects that answer `measureInWindow` at once with a given
 * rectangle.
 */
import { afterEach, expect, test } from 'vitest';
import type { View } from 'react-native';
import { measureInFrame, setFrame } from './measure';

const viewAt = (...place: [x: number, y: number, w: number, h: number]) =>
  ({ measureInWindow: (answer: (...place: number[]) => void) => answer(...place) }) as View;

// The frame is module state and would otherwise carry over into the next test.
afterEach(() => setFrame(null));

test('a view counts from the frame, wherever the window begins', async () => {
  // The frame begins 24 above the window's origin, so y becomes 76 - (-24) = 100.
  setFrame(viewAt(0, -24, 360, 800));
  expect(await measureInFrame(viewAt(20, 76, 50, 50))).toEqual({ x: 20, y: 100, w: 50, h: 50 });
  setFrame(viewAt(400, 0, 430, 800));
  expect(await measureInFrame(viewAt(420, 76, 50, 50))).toEqual({ x: 20, y: 76, w: 50, h: 50 });
});

test('a view that is gone or has no size has no place', async () => {
  setFrame(viewAt(0, 0, 360, 800));
  // One case for each way to fail: no view, no size, no finite position.
  for (const view of [null, viewAt(0, 0, 0, 0), viewAt(NaN, NaN, 50, 50)]) {
    expect(await measureInFrame(view)).toBeNull();
  }
});
