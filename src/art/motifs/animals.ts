/*
 * Paints small animals as strings of SVG around the origin, in the colours handed in, with
 * negative y pointing up. The painters join their shapes with +, and a later shape covers an
 * earlier one, so the order of the terms is the order of the layers. Callbacks given to pair
 * multiply their x values by s, which makes the two sides mirror each other.
 */
import { box, disc, oval, pair, path, type SpritePainter, stroke } from '../svg';

/**
 * A triangle from foot to tip to foot. Only x is multiplied by s: the tip [6, -19] lands at 6 -19
 * for s = 1 and at -6 -19 for s = -1, so one set of numbers serves both ears.
 */
const ear = (s: number, tip: readonly [number, number], foot: readonly [number, number, number, number]) =>
  `M${s * foot[0]} ${foot[1]}L${s * tip[0]} ${tip[1]}L${s * foot[2]} ${foot[3]}Z`;

export const animals = {
  catSit: (c1, c2) =>
    stroke('M8 10C13 12 16 8.4 14.8 4.4C14 2 11.8 .2 12.5-3', c1, 3) +
    path('M-5-5C-6.4 0-9 5-9 12H9C9 5 6.4 0 5-5Z', c1) +
    disc(0, -9, 7, c1) +
    pair((s) => path(ear(s, [6, -19], [6.9, -10, 1, -15.4]), c1)) +
    pair((s) => oval(s * 2.6, -9.5, 1.1, 1.8, c2)) +
    path('M-1.1-7H1.1L0-5.7Z', c2),
  catFace: (c1, c2) =>
    pair((s) => path(ear(s, [10.5, -14], [11.6, -1, 2.4, -8]), c1)) +
    oval(0, 1, 12, 10, c1) +
    pair((s) => path(`M${s * 10} 2L${s * 17} .6M${s * 10} 4.4L${s * 17} 5.8`, { line: c1, w: 1 })) +
    pair((s) => oval(s * 4.6, 0, 1.7, 2.6, c2)) +
    path('M-1.5 3.4H1.5L0 5.2Z', c2),
  // The head sits at x = -9, off the axis, so its ears and eyes are written out instead of being
  // mirrored with s.
  catSleep: (c1, c2) =>
    oval(1, 3, 13, 8, c1) +
    disc(-9, -1.5, 6.2, c1) +
    path('M-15-2.4L-14.4-10L-9.6-7.4ZM-9.4-7.2L-4.6-10.2L-3.2-3Z', c1) +
    path('M13 3.4C14.6 9.4 8.6 11.4 2 11.4C-2.6 11.4-5.4 11-7.6 9.6', { line: c1, w: 3 }) +
    path('M-13.2-1.6C-12.5-.2-11.1-.2-10.4-1.6M-7.8-1.6C-7.1-.2-5.7-.2-5-1.6', { line: c2, w: 1 }),
  catLoaf: (c1, c2) =>
    path('M-14 11C-14 2-9-3 0-3C9-3 14 2 14 11Z', c1) +
    disc(0, -5, 8, c1) +
    pair((s) => path(ear(s, [7, -16], [7.9, -6, 1, -12.6]), c1)) +
    path('M-5-5.6C-4.2-4-2.6-4-1.8-5.6M1.8-5.6C2.6-4 4.2-4 5-5.6', { line: c2, w: 1.1 }) +
    path('M-.9-3.4H.9L0-2.3Z', c2) +
    path('M-9 11V8.4M-5 11V8.4M5 11V8.4M9 11V8.4', { line: c2, w: 1.1 }),
  // The box is painted over the lower face, and the two ovals at y = 3.4 come last so that they
  // lie across its upper edge at y = 3.
  catPeek: (c1, c2, c3) =>
    pair((s) => path(ear(s, [8.5, -13], [9.8, -2, 1.6, -8]), c1)) +
    oval(0, -1, 10, 8, c1) +
    pair((s) => disc(s * 4, -2, 1.7, c2)) +
    pair((s) => path(`M${s * 6.6} 0L${s * 12.4}-1M${s * 6.6} 1.6L${s * 12.4} 2`, { line: c2, w: 0.8 })) +
    box(-13, 3, 26, 12, c3) +
    pair((s) => path(`M${s * 13} 3L${s * 17}-2L${s * 16} 4.6L${s * 13} 7.4Z`, c3)) +
    path('M-13 3L-7.4 8.6M13 3L7.4 8.6', { line: c2, w: 0.9, op: 0.7 }) +
    pair((s) => oval(s * 5.4, 3.4, 2.4, 2, c1)),
  // The loose end starts at 5.4 8, about 9.7 from the centre, and is thus hidden by the ball of
  // radius 10 painted after it.
  yarn: (c1, c2) =>
    path('M5.4 8C10 11 4 14.4 8 16.6C11 18 13 15.4 16 18', { line: c1, w: 1.5 }) +
    disc(0, 0, 10, c1) +
    path('M-8.6-4.6C-3-8.4 4.4-6.4 9-1.4M-9.6 0C-3.6-4.4 4-2.2 8.4 4.8M-8.4 5C-4 .4 1.8 2.2 4.8 8.6M-1.4-9.6C-6-5-6.6 3-3.6 9', { line: c2, w: 1.1, op: 0.9 }), // prettier-ignore
  fish: (c1, c2) =>
    path('M-12 0C-7-7.6 2-7.4 8 0C2 7.4-7 7.6-12 0Z', { fill: c1, line: c1, w: 0.8 }) +
    path('M6 0L13-6C11.6-2 11.6 2 13 6Z', { fill: c1, line: c1, w: 0.8 }) +
    disc(-7, -1.2, 1.3, c2) +
    path('M-3.6-4C-1.8-1.6-1.8 1.6-3.6 4', { line: c2, w: 0.9 }),
  fishBone: (c1) =>
    stroke('M-12 0H10M14-5L10 0L14 5M-8-5L-6 0L-8 5M-3-5L-1 0L-3 5M2-5L4 0L2 5', c1, 1.8) +
    disc(-13, 0, 3.2, c1),
  paw: (c1) =>
    oval(0, 4, 6.5, 5.5, c1) +
    pair((s) => oval(s * 7, -3, 2.6, 3.2, c1, s * 18) + oval(s * 2.5, -7.5, 2.6, 3.4, c1, s * 4)),
  butterfly: (c1, c2, c3) =>
    pair((s) => oval(s * 5, 6, 4.5, 5, c3)) +
    pair((s) => oval(s * 6, -5, 6.5, 7, c1)) +
    box(-1.2, -9, 2.4, 19, c2, 1.2) +
    path(
      'M-.4-8.4C-1-12.4-3.4-14.6-5.4-13.6C-6.8-12.8-5.8-11.2-4.8-12M.4-8.4C1-12.4 3.4-14.6 5.4-13.6C6.8-12.8 5.8-11.2 4.8-12',
      { line: c2, w: 1 },
    ) + // prettier-ignore
    pair((s) => disc(s * 6.8, -5.4, 2, c2)),
} satisfies Record<string, SpritePainter>;
