/*
 * Paints effects such as smoke, lightning, glows and waves as SVG strings in one or two colours.
 * Some shapes are fixed path data, others are computed: the spiral once when the module loads, the
 * lightning again at each call but from a constant seed, so that repeated drawings agree. Wheels
 * and rays draw one part and let around repeat it by a fixed angle.
 */
import { r1, rng } from '../kit';
import { around, box, defs, disc, group, path, radial, type SpritePainter, stroke } from '../svg';

/**
 * Each entry is x, y and radius. The list is walked twice by smoke, so an edit here moves outline
 * and filling together.
 */
const PUFFS = [[0, 0, 9], [-9, 3, 7], [9, 3, 7], [-4, -8, 6.5], [5, -7, 6], [0, 9, 6.5], [-12, -4, 4.4], [12, -3, 4.8]] as const; // prettier-ignore

/** Out of the middle, 2.3 times around. */
const WHIRL = Array.from({ length: 45 }, (_, i) => {
  // Dividing by 44, not 45, makes the last of the 45 points land on the full 2.3 turns, about
  // 14.45 radians.
  const angle = (i / 44) * 2.3 * 2 * Math.PI;
  // The distance grows evenly with the angle, so neighbouring turns lie about 7.2 apart and the
  // end is about 16.6 from the middle.
  const reach = 1.15 * angle;
  // Index 0 is falsy and yields the M that opens the path; all later points are joined with L.
  return `${i ? 'L' : 'M'}${r1(reach * Math.cos(angle))} ${r1(reach * Math.sin(angle))}`;
}).join('');

/** Always the same nine: across and down of a corner are shaken one by one. */
function bolts(): string[] {
  // The generator is made anew inside the call. Kept at module level, it would run on and give
  // different bolts each time.
  const next = rng(77);
  return Array.from({ length: 9 }, (_, k) => {
    // Draws are taken in a fixed order, one here and two per step, nine for each bolt. An extra
    // draw anywhere would change every later corner.
    const way = (2 * Math.PI * k) / 9 + (next() - 0.5) * 0.3;
    let d = 'M0 0';
    for (let step = 1; step <= 4; step++) {
      // The corners lie around 4.6, 9.2, 13.8 and 18.4 from the middle.
      const reach = 4.6 * step;
      const x = r1(Math.cos(way + (next() - 0.5) * 0.7) * reach);
      const y = r1(Math.sin(way + (next() - 0.5) * 0.7) * reach);
      d += `L${x} ${y}`;
    }
    return d;
  });
}

export const effects = {
  leaf: (c1) => stroke(WHIRL, c1, 2.6) + `<g transform="rotate(20)">${path('M-18-12L-12-15L-12-9Z', c1)}</g>`,
  // All outlined puffs come first, then the same puffs without a line and 0.5 smaller. For radius
  // 9 the line covers 8.5 to 9.5 and the second disc ends at 8.5, so lines inside the cloud
  // disappear and only its outer contour remains.
  smoke: (c1, c2) =>
    PUFFS.map(([x, y, r]) => disc(x, y, r, { fill: c1, line: c2, w: 1 })).join('') +
    PUFFS.map(([x, y, r]) => disc(x, y, r - 0.5, c1)).join(''),
  lightning: (c1, c2) =>
    disc(0, 0, 5.4, { fill: c2, op: 0.5 }) +
    bolts()
      .map((d) => stroke(d, c1, 1.5) + stroke(d, '#fff', 0.5))
      .join('') +
    disc(0, 0, 3, '#fff'),
  // The star is one unbroken line that jumps to every second point. It has no fill, so the
  // crossing lines stay visible.
  seal: (c1) =>
    disc(0, 0, 18, { line: c1, w: 1.8 }) +
    disc(0, 0, 14, { line: c1, w: 1 }) +
    path('M0-12L7.1 9.7L-11.4-3.7H11.4L-7.1 9.7Z', { line: c1, w: 1.2, round: true }) +
    around(12, 30, path('M0-18V-14.6', { line: c1, w: 1.6 })),
  focus: (c1) =>
    group(
      c1,
      around(28, 360 / 28, (i) => {
        // Indexes divisible by three get the wider ray, 5.2 across at its outer end instead of
        // 3.4. The raw paths carry no fill and take c1 from the group around them.
        const half = i % 3 ? 1.7 : 2.6;
        return `<path d="M-.5-4L${-half}-20H${half}L.5-4Z"/>`;
      }),
    ),
  speedL: (c1) => stroke('M-14-9H17M-17-3H16M-9 3H17M-15 9H13', c1, 1.6, { op: 0.85 }),
  dash: (c1) => box(-10, -1.6, 20, 3.2, c1, 1.6),
  ember: (c1) =>
    path('M1-17C2.4-10 10-5 10 4C10 11 5.6 15.6 0 15.6S-10 11-10 4C-10-3.6-2.4-8 1-17Z', c1) +
    path('M.6-3.6C1.4 .4 5 3 5 7.4C5 10.8 2.8 13 0 13S-5 10.8-5 7.4C-5 3.4-1.4 1.4 .6-3.6Z', '#ffe066'),
  // The colour fades to nothing at the rim, so the disc shows no edge. The gradient name and the
  // url reference must stay the same.
  glow: (c1) =>
    defs(radial('g', [[0, '#fff'], [0.2, c1], [0.5, c1, 0.35], [1, c1, 0]])) + disc(0, 0, 19, 'url(#g)'), // prettier-ignore
  bubble: (c1) =>
    disc(0, 0, 11, { fill: c1, fillOp: 0.2, line: c1, w: 1.4 }) +
    stroke('M-7-2.4C-6.4-4.8-4.8-6.6-2.6-7.2', '#fff', 1.8),
  flake: (c1) =>
    stroke(
      'M0-11V11M-9.5-5.5L9.5 5.5M-9.5 5.5L9.5-5.5M-2.8-9.6L0-6.8L2.8-9.6M-2.8 9.6L0 6.8L2.8 9.6',
      c1,
      1.6,
    ),
  petal: (c1) =>
    path('M0 13C-9.4 6-10.6-4.6-5.4-12C-3-13-1.2-11.6 0-9C1.2-11.6 3-13 5.4-12C10.6-4.6 9.4 6 0 13Z', c1) +
    stroke('M0 9C-.8 4-.8-1 0-5', '#fff', 1, { op: 0.5 }),
  // Teeth reach inwards to 11 while the wheel has radius 13, so the wheel covers their feet and no
  // gap can show.
  gear: (c1, c2) =>
    around(8, 45, box(-2.6, -17, 5.2, 6, c1, 1)) +
    disc(0, 0, 13, c1) +
    disc(0, 0, 9.4, { fill: c2, op: 0.35 }) +
    disc(0, 0, 4.4, c2),
  // Each T mirrors the previous control point, giving alternating crests and troughs. Both ends
  // have the same height and slope, so copies set 40 apart join smoothly.
  waveL: (c1) => stroke('M-20 0Q-15-7-10 0T0 0T10 0T20 0', c1, 2, { op: 0.85 }),
} satisfies Record<string, SpritePainter>;
