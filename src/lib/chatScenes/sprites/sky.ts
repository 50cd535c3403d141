/*
 * Paints lights, weather and things that fly as SVG text around the origin. The soft helper puts a
 * radial gradient in front of a shape, and painters in the neighbouring sprite tables use it too.
 * Gradient ids are short and repeat from sprite to sprite, which works because each sprite becomes
 * a picture of its own; within one sprite they must differ. Shapes are joined from back to front,
 * so reordering the terms changes what is hidden.
 */
import { r3, starPath } from '#/art/kit';
import {
  around,
  at,
  box,
  defs,
  disc,
  linear,
  oval,
  type Paint,
  path,
  poly,
  radial,
  type SpritePainter,
  type Stop,
  stroke,
} from '#/art/svg';

/** Painted with a light that fades from the middle of the shape it fills. */
export function soft(stops: readonly Stop[], shape: string): string {
  // The gradient's id is fixed as g, and the shape must itself be filled with url(#g) to show it.
  // A sprite can therefore use soft once, and needs other ids for further gradients.
  return defs(radial('g', stops)) + shape;
}

const CLOUD =
  'M-14 7C-18 7-20 4.6-20 1.6C-20-1.8-17.2-4.2-13.8-3.8C-12.8-8-8.8-10-5-10C-1-10 2.4-8 3.8-5C8.8-7.4 13.2-4.8 13.6-.4C16.4-.6 18 1.2 18 3.4C18 5.6 16.4 7 14 7Z';

/**
 * Flame and fins are painted before the hull, which hides where they join it. It is a function of
 * its own because rocketH turns the same drawing on its side.
 */
const rocket = () =>
  path('M-3 8C-3.4 13-1.4 16 0 20C1.4 16 3.4 13 3 8Z', '#ffb703') +
  path('M-5-1C-9 2-10 6-9.4 10.4L-4 8ZM5-1C9 2 10 6 9.4 10.4L4 8Z', '#ff4d6d') +
  path('M0-18C5-13 6.4-7 6-1C5.8 3.4 5 7 3.6 10H-3.6C-5 7-5.8 3.4-6-1C-6.4-7-5-13 0-18Z', '#f1f3ff') +
  disc(0, -5, 2.8, { fill: '#4cc9f0', line: '#3a3f7a', w: 1.2 });

export const sky = {
  sparkle: (c1) =>
    path('M0-16C1.6-4.6 4.6-1.6 16 0C4.6 1.6 1.6 4.6 0 16C-1.6 4.6-4.6 1.6-16 0C-4.6-1.6-1.6-4.6 0-16Z', c1),
  // The glow reaches 16 units while the star's points end at 9, so a halo is left around it.
  star: (c1) => soft([[0, c1, 0.5], [1, c1, 0]], disc(0, 0, 16, 'url(#g)')) + path(starPath(5, 9, 3.9), { fill: c1, line: c1, w: 0.8, round: true }), // prettier-ignore
  glow: (c1) => soft([[0, '#fff'], [0.18, c1], [0.45, c1, 0.35], [1, c1, 0]], disc(0, 0, 20, 'url(#g)')), // prettier-ignore
  orb: (c1) => soft([[0, '#fff'], [0.2, c1, 0.95], [0.55, c1, 0.3], [1, c1, 0]], disc(0, 0, 20, 'url(#g)')), // prettier-ignore
  bokeh: (c1) => disc(0, 0, 18, { fill: c1, fillOp: 0.35, line: c1, w: 1.2, lineOp: 0.6 }),
  dot: (c1) => disc(0, 0, 3, c1),
  ring: (c1) => disc(0, 0, 17, { line: c1, w: 1.6 }),
  dash: (c1) => box(-10, -1.2, 20, 2.4, c1, 1.2),
  hline: (c1) => box(-20, -0.06, 40, 0.12, c1),
  // One ray is drawn pointing up, from 7 to 19.5 units out and widening, then repeated every 30
  // degrees, which leaves the middle open.
  rays: (c1) => around(12, 30, poly([[-1.6, -7], [1.6, -7], [3.6, -19.5], [-3.6, -19.5]], c1)), // prettier-ignore
  beam: (c1) =>
    defs(linear('g', [[0, c1, 0.75], [1, c1, 0]])) + // prettier-ignore
    poly([[-2.5, -20], [2.5, -20], [15, 20], [-15, 20]], 'url(#g)'), // prettier-ignore
  shoot: (c1) =>
    defs(linear('g', [[0, c1, 0], [1, c1]], { x2: 1, y2: 0 })) + // prettier-ignore
    poly(
      [
        [-20, -1],
        [16, -1.6],
        [16, 1.6],
        [-20, 1],
      ],
      'url(#g)',
    ) + // prettier-ignore
    disc(16, 0, 2.4, '#fff'),
  // Tail and core need a gradient each, so both are defined together under separate ids. The core
  // is painted last, over the tail's tip at 13.
  comet: (c1) =>
    defs(
      linear('t', [[0, c1, 0], [1, c1, 0.85]], { x2: 1, y2: 0 }), // prettier-ignore
      radial('h', [[0, '#fff'], [0.3, c1, 0.9], [1, c1, 0]]), // prettier-ignore
    ) +
    // It ends as a point in the bright core.
    path(
      'M-20-.6C-8-1 0-1.5 8-1.6C10.6-1.6 12.2-.9 13 0C12.2.9 10.6 1.6 8 1.6C0 1.5-8 .2-20-.6Z',
      'url(#t)',
    ) +
    path('M-14 4.4C-6 3.6 2 3 11 1.6C4 4-6 4.9-14 4.4Z', { fill: 'url(#t)', op: 0.5 }) +
    disc(12, 0, 6.5, 'url(#h)'),
  // The band runs from -24 to 26, past the 20 units on both sides, so its ends stay out of sight
  // and it seems to cross the whole picture.
  ribbon: (c1, c2) =>
    defs(linear('g', [[0, c2, 0], [0.55, c1, 0.55], [1, c1, 0]])) + // prettier-ignore
    path('M-24-3C-16-11-8-9 0-5S16-1 26-8V5C16 11 8 8 0 5S-16 2-24 9Z', 'url(#g)'),
  moonlet: (c1) =>
    soft([[0, '#fff', 0.9], [0.55, c1], [1, c1]], disc(0, 0, 11, 'url(#g)')) + // prettier-ignore
    disc(4, -3, 2.4, { fill: '#000', op: 0.12 }) +
    disc(-3, 5, 1.8, { fill: '#000', op: 0.12 }),
  // The full ring is painted first and the ball over it, hiding the ring's far half. The stroke
  // then redraws only the lower half of the same 19 by 5.5 ellipse, so the ring passes in front
  // there.
  planetRing: (c1, c2) =>
    defs(radial('g', [[0, '#fff', 0.5], [0.45, c1], [1, c2]])) + // prettier-ignore
    at(
      0,
      0,
      { turn: -20 },
      oval(0, 0, 19, 5.5, { line: c2, w: 2.2, lineOp: 0.85 }) +
        disc(0, 0, 10.5, c1) +
        disc(0, 0, 10.5, 'url(#g)') +
        stroke('M-19 0C-19 3-10.4 5.5 0 5.5S19 3 19 0', c2, 2.2) +
        oval(-4, -4, 2.4, 1.6, { fill: '#fff', op: 0.4 }),
    ),
  // The beam comes first so that the saucer covers its narrow top. The middle lamp sits at 2.4 and
  // the outer ones at 1, following the curve of the rim.
  ufo: (c1) =>
    defs(linear('g', [[0, '#d4ffe6', 0.7], [1, '#d4ffe6', 0]])) + // prettier-ignore
    poly(
      [
        [-6, 4],
        [6, 4],
        [13, 20],
        [-13, 20],
      ],
      'url(#g)',
    ) + // prettier-ignore
    path('M-8-2C-8-9-4-12 0-12S8-9 8-2Z', { fill: '#9be7ff', line: '#5aa9c4', w: 0.8 }) +
    oval(0, 0, 16, 5, c1) +
    stroke('M-13.4-1.6C-8-4.4 8-4.4 13.4-1.6', '#fff', 1.2, { op: 0.4 }) +
    [-9, 0, 9].map((x) => disc(x, x ? 1 : 2.4, 1.4, '#ffe066')).join(''),
  rocket,
  rocketH: () => at(0, 0, { turn: 90 }, rocket()),
  lantern: (c1) =>
    soft([[0, '#fff3c4', 0.9], [0.4, c1, 0.45], [1, c1, 0]], disc(0, 0, 20, 'url(#g)')) + // prettier-ignore
    path('M-6-10H6C7.4-4 8.6 2 9 8H-9C-8.6 2-7.4-4-6-10Z', c1) +
    path('M-3-7.6H3C4 -3 4.8 1.4 5 6H-5C-4.8 1.4-4-3-3-7.6Z', { fill: '#fff1b8', op: 0.8 }) +
    box(-5, -11.6, 10, 2.4, '#8a3b12', 1) +
    box(-5, 7.2, 10, 2.4, '#8a3b12', 1),
  cloud: (c1) => path(CLOUD, c1),
  toonCloud: (c1, c2) =>
    at(0, 0, { sx: 0.98 }, path(CLOUD, { fill: c1, line: c2, w: 1.5, round: true })) +
    stroke('M-16.4.4C-16-1.4-14.6-2-13-1.8', '#fff', 1.6, { op: 0.8 }),
  // Two heaps of five puffs, each on a flat base. The lit heap is painted second, a little smaller
  // and higher, so the shade shows along the foot.
  cumulus: (c1, c2) =>
    oval(0, 5, 19, 5, c2) +
    [[-15, 3.4, 4.2], [-9, 0.6, 7.5], [0, -2.6, 10], [10, 1, 7], [15.6, 3.8, 3.8]].map(([x, y, r]) => disc(x!, y!, r!, c2)).join('') + // prettier-ignore
    oval(0, 3.4, 17, 4.2, c1) +
    [[-14.6, 2.4, 3.8], [-9, -1, 7], [0, -4.2, 9.4], [10, -0.6, 6.4], [15, 2.8, 3.4]].map(([x, y, r]) => disc(x!, y!, r!, c1)).join(''), // prettier-ignore
  softcloud: (c1) =>
    soft(
      [[0, c1, 0.6], [1, c1, 0]], // prettier-ignore
      // What reaches beyond the 20 units to each side is cut off in a straight line.
      at(
        0.4,
        0,
        { sx: 0.86 },
        oval(-9, 2, 14, 6.4, 'url(#g)') + oval(2, -2, 13, 7.6, 'url(#g)') + oval(10, 2.4, 12, 6, 'url(#g)'),
      ),
    ),
  sunface: () =>
    disc(0, 0, 13, { fill: '#ffd43b', line: '#f59f00', w: 1.4 }) +
    [-1, 1]
      .map((s) => oval(s * 4.4, -2, 1.3, 2, '#5b3a00') + disc(s * 8, 3, 2, { fill: '#ff8787', op: 0.65 }))
      .join('') +
    stroke('M-4 3.4C-2 6.4 2 6.4 4 3.4', '#5b3a00', 1.4),
  // One arm with its barbs points up from the centre and is repeated every 60 degrees.
  snow: (c1) => around(6, 60, stroke('M0 0V-13M-3.2-10.2L0-7L3.2-10.2', c1, 2)),
  snowball: (c1) => disc(0, 0, 7, c1),
  // As a shape: a straight line as thin as this one would vanish on some phones.
  rain: (c1) => box(-0.8, -18, 1.6, 36, { fill: c1, op: 0.9 }, 0.8),
  stormflash: (c1, c2, label) => {
    // This sprite reads its label as the bolt's sideways shift in units. Text that is not a number
    // gives NaN, which falls back to 0.
    const x = Number(label) || 0;
    const steps = [[0, -20], [-1.9, -13.6], [0.4, -12.2], [-1.6, -4.8], [0.4, -3.4], [-3.4, 6]] as const; // prettier-ignore
    // Thick at the top, a point at its foot.
    const bolt = (width: number, paint: Paint) => {
      // The half width drops by a tenth of width per step: for width 1.3 it is 0.65 at the top and
      // 0 at the sixth point. A seventh step would make it negative and cross the two sides.
      const side = (sign: -1 | 1) =>
        steps.map(([dx, y], i) => [r3(x + dx + sign * width * (0.5 - i / 10)), y] as const);
      // One side is followed down and the other, reversed, back up, so the outline closes without
      // crossing itself.
      return poly([...side(-1), ...side(1).reverse()], paint);
    };
    return (
      box(-20, -20, 40, 40, { fill: c1, fillOp: 0.34 }) +
      bolt(1.3, { fill: c2, op: 0.35 }) +
      bolt(0.5, '#fff')
    );
  },
} satisfies Record<string, SpritePainter>;
