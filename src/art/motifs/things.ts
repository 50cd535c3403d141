/*
 * Paints objects, and a ghost, as SVG strings around the origin, with shapes listed from back to
 * front. The ghost's body is a painter of its own, exported without the hat that ghost puts on it
 * in the third colour.
 */
import { box, disc, oval, pair, path, poly, type SpritePainter, text } from '../svg';

export const ghostBody: SpritePainter = (c1, c2) =>
  path('M-9 11V-2C-9-8-5-12 0-12S9-8 9-2V11L6 8L3 11L0 8L-3 11L-6 8Z', c1) +
  pair((s) => oval(s * 3.3, -3, 1.6, 2.2, c2)) +
  oval(0, 2, 1.6, 1.1, c2);

function partyHat(color: string): string {
  return path('M-4-10.5L1-21L5-10Z', color) + disc(1, -21, 1.6, color);
}

/** Where a palm leaf ends, and the two pulls that bend its upper and its lower edge. */
const FRONDS = ['-9-14.8-15-7Q-7.4-9.4', '-5-13.4 1-18Q3.4-11.6', '7-15.8 14-8Q7.4-10', '7.4-6.4 9 1Q2.4-2.8', '-9-6-10 2Q-3-3.2']; // prettier-ignore

export const things = {
  ghost: (c1, c2, c3) => ghostBody(c1, c2, c3) + partyHat(c3),
  // The dome's flat base at y = -3 is hidden by the oval, which reaches up to -6 and is painted
  // next.
  ufo: (c1, c2, c3) =>
    poly([[-5, 4], [5, 4], [11, 17], [-11, 17]], { fill: c3, op: 0.45 }) + // prettier-ignore
    path('M-7-3C-7-8.6-4-11 0-11S7-8.6 7-3Z', c3) +
    oval(0, -1, 14, 5, c1) +
    disc(-8, -0.4, 1.3, c2) +
    disc(0, 1, 1.3, c2) +
    disc(8, -0.4, 1.3, c2),
  rocket: (c1, c2, c3) =>
    path('M-3.4 8C-3.2 11.6-1.2 13 0 16C1.2 13 3.2 11.6 3.4 8Z', c3) +
    pair((s) => path(`M${s * 4} 0C${s * 7.6} 2 ${s * 9} 6 ${s * 9} 10L${s * 4} 8Z`, c3)) +
    path('M0-14C4.4-10.4 6-5.4 6-.4C6 3 5.4 5.6 4.4 8H-4.4C-5.4 5.6-6 3-6-.4C-6-5.4-4.4-10.4 0-14Z', c1) +
    disc(0, -3, 2.6, c2),
  // The arms start at x = -2 and 2, inside the trunk of -4 to 4 that is painted over them, so no
  // joint shows.
  cactus: (c1, c2, c3) =>
    path('M-2 1H-8C-9.6 1-10.5 0-10.5-1.4V-6M2-2H8C9.6-2 10.5-3 10.5-4.4V-9', {
      line: c1,
      w: 4.5,
      round: true,
    }) +
    box(-4, -12, 8, 24, c1, 4) +
    path('M0-7.6V-5M0-1.4V1.2M0 4.8V7.4', { line: c2, w: 1.1 }) +
    disc(0, -12.4, 2.4, c3),
  // Each bend is set between two visits to the trunk's top at -1 -7: one curve runs out to the
  // leaf's end, the next one back. The minus of -1 also parts it from the number before.
  palm: (c1, _, c3) =>
    path('M1 14C-.6 8-2.4 1-1-7', { line: c3, w: 2.6, round: true }) +
    FRONDS.map((bend) => path(`M-1-7Q${bend}-1-7Z`, c1)).join(''),
  dice: (c1, c2) =>
    box(-10, -10, 20, 20, c1, 4.5) +
    pair((s) => disc(s * 5, -5, 1.8, c2) + disc(s * 5, 5, 1.8, c2)) +
    disc(0, 0, 1.8, c2),
  eightBall: (c1, c2) => disc(0, 0, 11, c1) + disc(-2, -2, 5, c2) + text(-2, 1.2, '8', c1, { size: 8 }),
  cassette: (c1, c2, c3) =>
    box(-14, -9, 28, 18, c1, 2.5) +
    box(-10, -6, 20, 8, c2, 4) +
    pair((s) => disc(s * 5, -2, 2.6, c3)) +
    poly([[-6, 5], [6, 5], [8, 9], [-8, 9]], { fill: c2, op: 0.8 }), // prettier-ignore
  building: (c1, c2) =>
    box(-7, -14, 14, 28, c1) +
    [-9, -3, 3, 9].map((y) => box(-4, y, 2.6, 3, c2) + box(1.4, y, 2.6, 3, c2)).join(''),
} satisfies Record<string, SpritePainter>;
