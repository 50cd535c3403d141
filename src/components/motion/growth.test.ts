/*
 * Tests the arithmetic of lifting a card into a band and of growing one out of a rectangle, with
 * fake views in place of mounted ones. Plain rectangles go straight into `liftInto` and
 * `startFrom`. `planLift` and `liftFor` also need a registered host and measured views, which
 * `viewAt` supplies.
 */
import type { Animated, View } from 'react-native';
import { describe, expect, it } from 'vitest';
import { setFrame } from '../measure';
import { addLiftHost, dropLift, liftFor, liftInto, liftScale, planLift } from './cardLift';
import { startFrom } from './growth';

describe('the lift of a card', () => {
  const shell = { x: 0, y: 20, w: 390, h: 780 };
  const band = { top: 50, bottom: 350 };

  it('scales only a card much higher than its room, and puts its top on the band', () => {
    // The room is 350 - 50 = 300, so a height of 400 gives 300 / 400 = 0.75. A height of 320 stays
    // whole, being under 300 * 1.12 = 336, until a pad of 30 makes it 350.
    const high = liftInto({ x: 0, y: 420, w: 390, h: 400 }, shell, band);
    expect(high.scale).toBe(0.75);
    expect(shell.y + (420 - shell.y) * high.scale + high.ty).toBe(50);
    expect(liftInto({ x: 0, y: 420, w: 390, h: 320 }, shell, band)).toEqual({ scale: 1, ty: -370 });
    expect(liftInto({ x: 0, y: 420, w: 390, h: 320 }, shell, { ...band, pad: 30 }).scale).toBeCloseTo(6 / 7);
  });

  it('never pushes a card down or makes it tiny', () => {
    // Reaching the band's top would take a shift of +20, which is capped at 0.
    expect(liftInto({ x: 0, y: 30, w: 390, h: 100 }, shell, band)).toEqual({ scale: 1, ty: 0 });
    // The room of 10 counts as 80, and 80 / 900 is raised to the smallest scale, 0.45.
    expect(liftInto({ x: 0, y: 420, w: 390, h: 900 }, shell, { top: 50, bottom: 60 }).scale).toBe(0.45);
  });

  // For the short card a shift of -580 would reach the band's top, but it is held at -416. The
  // page then ends at 384, which is 34 below the band.
  it('goes by what the list shows of the card, and never uncovers what lies below the page', async () => {
    const page = viewAt(0, 0, 390, 800);
    setFrame(page);
    const leave = addLiftHost({ current: page });
    const list = { top: 100, bottom: 800, height: 700 };
    const planFor = (y: number, h: number) => planLift(viewAt(0, y, 390, h, list), { ...band, pad: 50 });
    // Of a tall card the last 400 are in sight: they fill the band.
    const tall = (await planFor(-500, 1000))!;
    expect(tall.scale).toBe(0.75);
    expect(100 * tall.scale + tall.ty).toBe(50);
    expect(500 * tall.scale + tall.ty).toBe(350);
    // Moved to the band's top, a short card at the page's end would leave a gap above the sheet.
    expect(800 + (await planFor(680, 100))!.ty).toBeGreaterThan(350);
    // This card ends at -300, above the list's top at 100, so nothing of it shows.
    expect(await planFor(-500, 200)).toBeNull();
    leave();
  });

  it('comes to nothing when the sheet has closed before the card was measured', async () => {
    // An animated value serializes to its current number, which makes it readable here.
    const scaleOf = (value: Animated.Value) => JSON.parse(JSON.stringify(value)) as number;
    const high = viewAt(0, 0, 390, 800);
    setFrame(high);
    addLiftHost({ current: high });
    const lifting = liftFor(high, band);
    // Runs before the measurement has been awaited, so `liftFor` finds the count of drops changed
    // and discards its plan.
    dropLift();
    await lifting;
    // Gives an animation started by mistake the time to move the scale away from 1.
    await new Promise((resolve) => setTimeout(resolve, 60));
    expect(scaleOf(liftScale)).toBe(1);
    // The same card does lift when nothing drops it, so the first result was not due to a missing
    // plan.
    await liftFor(high, band);
    await expect.poll(() => scaleOf(liftScale)).toBeLessThan(1);
  });
});

/**
 * Offers just what measuring and the search for hidden ends use. `around` has no parent itself, so
 * that search stops after one step.
 */
function viewAt(x: number, y: number, w: number, h: number, around?: Partial<DOMRect>): View {
  return {
    measureInWindow: (measured: (...place: number[]) => void) => measured(x, y, w, h),
    getBoundingClientRect: () => ({ top: y, bottom: y + h, height: h }),
    parentElement: around && { getBoundingClientRect: () => around },
  } as unknown as View;
}

it('a card begins to grow over the rectangle, with its width', () => {
  const face = { x: 10, y: 100, w: 60, h: 60 };
  const box = { x: 45, y: 300, w: 300, h: 400 };
  // The centres are (40, 130) and (195, 500), and the scale is 60 / 300. A rest width of 120 makes
  // it 60 / 120, and a width of 2 is raised to 0.08.
  expect(startFrom(face, box)).toEqual({ dx: -155, dy: -370, scale: 0.2 });
  expect(startFrom(face, box, 120).scale).toBe(0.5);
  expect(startFrom({ ...face, w: 2 }, box).scale).toBe(0.08);
  expect(startFrom(null, box)).toEqual({ dx: 0, dy: 0, scale: 0.3 });
});
