/*
 * Checks the arithmetic of menu placement and of sheet drags, which are plain functions and need
 * no rendering. Many cases lie just on either side of a limit, so that a changed constant or
 * comparison shows.
 */
import { describe, expect, it } from 'vitest';
import { dragSpeed, endOfDrag } from './dragRules';
import { placeMenu } from './menuPlace';

const WINDOW = { width: 390, height: 800 };
const INSETS = { top: 40, bottom: 20 };

describe('the place of a menu', () => {
  it('hangs to the side of the finger that has room, and stays inside the window', () => {
    // At 60 the menu starts 22 before the finger; 340 is past the middle, so it ends 22 after it:
    // 340 - 300 + 22 = 62. At 5 and 380 the window's margin holds it, and the origin is kept
    // within 0 and 300.
    const cases: [x: number, left: number, originX: number][] = [
      [60, 38, 22],
      [5, 12, 0],
      [380, 78, 300],
      [340, 62, 278],
    ];
    for (const [x, left, originX] of cases) {
      expect(placeMenu({ x, y: 200 }, WINDOW, INSETS)).toMatchObject({ left, originX, width: 300 });
    }
    expect(placeMenu({ x: 100, y: 200 }, { width: 280, height: 800 }, INSETS).width).toBe(256);
  });

  it('opens upward only below the line, and keeps a height to scroll in near the edges', () => {
    // The line is 0.55 of 800, so 440 still opens downward.
    expect(placeMenu({ x: 60, y: 440 }, WINDOW, INSETS)).toMatchObject({
      opens: 'down',
      edge: 422,
      maxHeight: 800 - 20 - 12 - 422,
    });
    expect(placeMenu({ x: 60, y: 441 }, WINDOW, INSETS)).toMatchObject({
      opens: 'up',
      edge: 800 - 441 - 18,
      maxHeight: 441 + 18 - 40 - 12,
    });
    expect(placeMenu({ x: 60, y: 10 }, WINDOW, INSETS).edge).toBe(52);
    expect(placeMenu({ x: 60, y: 795 }, WINDOW, INSETS).edge).toBe(32);
    // Opens upward with room for 120 + 18 - 40 - 12 = 86, which is raised to the least height.
    expect(placeMenu({ x: 60, y: 120 }, { width: 390, height: 210 }, INSETS).maxHeight).toBe(120);
  });
});

describe('the end of a drag', () => {
  it('closes, grows or returns by speed first and height second', () => {
    // With 400 as the partial height the limits are 220 and 460, and both still return. At 219
    // even an upward fling closes, because closing is asked first.
    const cases: [speed: number, height: number, end: string][] = [
      [0.91, 400, 'closed'],
      [0.9, 400, 'partial'],
      [0, 219, 'closed'],
      [-2, 219, 'closed'],
      [0, 220, 'partial'],
      [-0.91, 300, 'full'],
      [0, 460, 'partial'],
      [0, 461, 'full'],
    ];
    for (const [speed, height, end] of cases) {
      // The inputs are compared as well, so that a failure names its case.
      expect([speed, height, endOfDrag(speed, height, 400)]).toEqual([speed, height, end]);
    }
  });

  it('counts the last moves alone, so that a finger that rested has no speed', () => {
    const trail = [
      { y: 0, at: 0 },
      { y: 100, at: 100 },
      { y: 150, at: 120 },
      { y: 200, at: 150 },
    ];
    // The moments from 100 on are at most 80 ms old: (200 - 100) / (150 - 100) = 2.
    expect(dragSpeed(trail, 150)).toBe(2);
    expect(dragSpeed(trail, 400)).toBe(0);
    // Two moments in the same millisecond would divide by zero.
    expect(
      dragSpeed(
        [
          { y: 0, at: 5 },
          { y: 9, at: 5 },
        ],
        5,
      ),
    ).toBe(0);
  });
});
