import { describe, expect, test } from 'vitest';
import { clampFraming, cropOf, pinchFraming, UPRIGHT, type Framing } from './cropMath';

const LANDSCAPE = { width: 4000, height: 3000 };
const CIRCLE = 340;
const turned = (quarters: number, more: Partial<Framing> = {}) => ({
  ...UPRIGHT,
  angle: (quarters * Math.PI) / 2,
  ...more,
});
const crop = (framing: Framing) => cropOf(clampFraming(framing, LANDSCAPE, CIRCLE), LANDSCAPE, CIRCLE);

describe('the crop of a framed photo', () => {
  test('untouched, it is the middle square', () => {
    expect(crop(UPRIGHT)).toEqual({ x: 0.125, y: 0, w: 0.75, h: 1 });
  });

  test('dragged too far, it stops at the edge of the photo', () => {
    const { x, w, ...rest } = crop({ ...UPRIGHT, x: -9999, y: 9999 });
    expect(x + w).toBeCloseTo(1);
    expect(rest).toMatchObject({ y: 0, h: 1 });
  });

  test('only a photo that really stands askew carries its turn', () => {
    expect(crop(turned(1)).rot).toBeCloseTo(90);
    expect(crop(turned(-1)).rot).toBeCloseTo(270);
    expect(crop(turned(4))).not.toHaveProperty('rot');
    expect(crop(turned(0, { angle: 0.3 / 57.3 }))).not.toHaveProperty('rot');
  });
});

test('a turned photo grows until no corner of it shows in the circle', () => {
  expect(clampFraming(turned(0.5), LANDSCAPE, CIRCLE).scale).toBeCloseTo(0.5 * Math.SQRT2);
});

test('two fingers turn and scale the photo about the point between them', () => {
  const from = { middle: { x: 50, y: 0 }, distance: 100, angle: 0 };
  const to = { middle: { x: 50, y: 0 }, distance: 200, angle: Math.PI / 2 };
  const framing = pinchFraming({ x: 0, y: 0, scale: 1, angle: 0 }, from, to);
  expect(framing.scale).toBe(2);
  // The photo's middle lay 50 to the left of the fingers; now it lies twice as far above them.
  expect(framing.x).toBeCloseTo(50);
  expect(framing.y).toBeCloseTo(-100);
});
