import type { Animated, View } from 'react-native';
import { describe, expect, it } from 'vitest';
import { setFrame } from '../measure';
import { dropLift, liftFor, liftInto, liftScale, addLiftHost } from './cardLift';
import { startFrom } from './growth';

describe('the lift of a card', () => {
  const shell = { x: 0, y: 20, w: 390, h: 780 };
  const band = { top: 50, bottom: 350 };

  it('scales only a card much higher than its room, and puts its top on the band', () => {
    const high = liftInto({ x: 0, y: 420, w: 390, h: 400 }, shell, band);
    expect(high.scale).toBe(0.75);
    expect(shell.y + (420 - shell.y) * high.scale + high.ty).toBe(50);
    expect(liftInto({ x: 0, y: 420, w: 390, h: 320 }, shell, band)).toEqual({ scale: 1, ty: -370 });
    expect(liftInto({ x: 0, y: 420, w: 390, h: 320 }, shell, { ...band, pad: 30 }).scale).toBeCloseTo(6 / 7);
  });

  it('never pushes a card down or makes it tiny', () => {
    expect(liftInto({ x: 0, y: 30, w: 390, h: 100 }, shell, band)).toEqual({ scale: 1, ty: 0 });
    expect(liftInto({ x: 0, y: 420, w: 390, h: 900 }, shell, { top: 50, bottom: 60 }).scale).toBe(0.45);
  });

  it('comes to nothing when the sheet has closed before the card was measured', async () => {
    const scaleOf = (value: Animated.Value) => JSON.parse(JSON.stringify(value)) as number;
    const high = viewAt(0, 0, 390, 800);
    setFrame(high);
    addLiftHost({ current: high });
    const lifting = liftFor(high, band);
    dropLift();
    await lifting;
    await new Promise((resolve) => setTimeout(resolve, 60));
    expect(scaleOf(liftScale)).toBe(1);
    await liftFor(high, band);
    await expect.poll(() => scaleOf(liftScale)).toBeLessThan(1);
  });
});

function viewAt(...rect: [x: number, y: number, w: number, h: number]): View {
  return { measureInWindow: (measured: (...place: typeof rect) => void) => measured(...rect) } as View;
}

it('a card begins to grow over the rectangle, with its width', () => {
  const face = { x: 10, y: 100, w: 60, h: 60 };
  const box = { x: 45, y: 300, w: 300, h: 400 };
  expect(startFrom(face, box)).toEqual({ dx: -155, dy: -370, scale: 0.2 });
  expect(startFrom(face, box, 120).scale).toBe(0.5);
  expect(startFrom({ ...face, w: 2 }, box).scale).toBe(0.08);
  expect(startFrom(null, box)).toEqual({ dx: 0, dy: 0, scale: 0.3 });
});
