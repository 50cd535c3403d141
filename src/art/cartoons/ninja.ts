/*
 * Paints a ninja, its tools, food, animals and a few targets as SVG strings. Shapes are stacked by
 * the order in which they are joined, so parts that are tucked behind others come early and thin
 * outlines or highlights late. Mirrored details are written as path templates that multiply only
 * the x values by the side sign. Skin and dark ink are shared constants, which leaves the three
 * colours free for clothes and materials.
 */
import { around, box, defs, disc, oval, pair, path, radial, type SpritePainter, stroke } from '../svg';
import { LINE, SKIN } from './face';

/**
 * Half circles put end to end: each radius is half the distance between its end points, 1.9 for
 * 3.8, 4.1 for 8.2 and 6.2 for 12.4. Changing an end point therefore means changing its radius as
 * well.
 */
const SWIRL = 'M0 0A1.9 1.9 0 0 1 3.8 0A4.1 4.1 0 0 1-4.4 0A6.2 6.2 0 0 1 8 0';

/**
 * Kept apart because the same outline is needed twice, once as filling and once as contour.
 */
const TAIL = 'M0 18C-4.6 13-7.5 6-7.5-1.4C-7.5-7-3.6-13 0-18C3.6-13 7.5-7 7.5-1.4C7.5 6 4.6 13 0 18Z';

export const ninjas = {
  // The flying ends of the scarf come first and lie behind the figure, while the scarf itself is
  // the last stroke and covers the line between head and body. In between, the skin oval opens the
  // c1 hood and the c3 fringe is laid over its upper edge.
  ninja: (c1, c2, c3) =>
    path('M6.4 1.4C12-2 14.4 4 19 .6C18.4 6.6 12 8.2 6.4 5.4Z', c2) +
    pair((s) => box(s * 3.8 - 2.2, 12, 4.4, 6, c1, 1) + box(s * 4.2 - 2.9, 16.8, 5.8, 2.8, c2, 1.3)) +
    path('M-6.6 2.4H6.6L7.8 13.6H-7.8Z', { fill: c1, line: c1, w: 1.4, round: true }) +
    path('M-2.6 3L0 7L2.6 3', { line: c2, w: 1.4, round: true }) +
    box(-8, 9.6, 16, 2.4, c2, 0.8) +
    stroke('M-7 4.6L-12 8.4M7 4.6L12 8.4', c1, 3.8) +
    pair((s) => disc(s * 13, 9.2, 2, SKIN)) +
    path('M-3-15C-7.6-20-1.4-20.4 0-16.4C1.4-20.4 7.6-20 3-15Z', c3) +
    oval(0, -6.4, 11.8, 10.8, c1) +
    oval(0, -4.8, 9.4, 7.2, SKIN) +
    path('M-9.2-5.8C-8.4-10-4.6-12.2 0-12.2S8.4-10 9.2-5.8L5.6-8.2L3.2-6.4L.4-8.6L-2.8-6.6L-5.4-8.6Z', c3) +
    pair((s) => oval(s * 3.8, -3.8, 1.3, 1.9, LINE)) +
    path('M-2.2-.9H2.2C1.8 1.1-1.8 1.1-2.2-.9Z', { fill: '#8a2b2b', line: '#8a2b2b', w: 0.4, round: true }) +
    stroke('M-8.8 3.4Q0 6.8 8.8 3.4', c2, 3),
  // Four tips 15 from the middle alternate with notches at 3.4 on both axes; a shorter notch
  // distance makes the blades thinner.
  shuriken: (c1, c2) =>
    path('M0-15L3.4-3.4L15 0L3.4 3.4L0 15L-3.4 3.4L-15 0L-3.4-3.4Z', {
      fill: c1,
      line: c2,
      w: 0.7,
      round: true,
    }) +
    path('M0-13V13M-13 0H13', { line: '#fff', w: 0.7, op: 0.75 }) +
    disc(0, 0, 2.8, c2) +
    disc(0, 0, 1.2, { fill: '#fff', op: 0.85 }),
  // Lies along the x axis. The ring ends at -15 + 3.3 = -11.7, exactly where the handle begins,
  // and the blade starts at -2.6, just before the handle ends at -2.3, so no gap opens.
  kunai: (c1, c2) =>
    disc(-15, 0, 3.3, { line: c2, w: 1.6 }) +
    box(-11.7, -1.5, 9.4, 3, c2, 0.8) +
    path('M-10-1.5V1.5M-7.4-1.5V1.5M-4.8-1.5V1.5', { line: c1, w: 0.9 }) +
    path('M-2.6-1.5L1-4.6L16 0L1 4.6L-2.6 1.5Z', { fill: c1, line: c2, w: 0.7, round: true }) +
    path('M-1 0H13', { line: '#fff', w: 0.7, op: 0.75 }),
  // The chopsticks come first, and the bowl hides their lower ends. The white oval closes the bowl
  // at the top, and the broth oval, 2 narrower on each side, leaves a visible rim. Noodles, egg,
  // fishcake and greens must follow the broth, or it would cover them.
  ramen: (c1, c2, c3) =>
    path('M5-1L16.6-16.6M8.6 0L19-14', { line: '#a9733f', w: 1.5, round: true }) +
    path('M-17-1C-17 9-10.6 16-6.6 17H6.6C10.6 16 17 9 17-1Z', {
      fill: '#fff8ee',
      line: LINE,
      w: 0.7,
      round: true,
    }) +
    path(
      'M-16.2 4.6C-6 8.6 6 8.6 16.2 4.6C15.6 6.8 14.8 8.6 13.8 10.2C5 12.8-5 12.8-13.8 10.2C-14.8 8.6-15.6 6.8-16.2 4.6Z',
      c2,
    ) +
    oval(0, -1, 17, 6, { fill: '#fff8ee', line: LINE, w: 0.7 }) +
    oval(0, -0.8, 15, 4.7, c1) +
    stroke('M-12 .2C-10-2-8 2-6 0S-2-2 0 .4S4 2.6 6 .8S10 0 11.6 1', c3, 1.5) +
    oval(-7.4, -3.2, 4, 2.9, '#fff') +
    oval(-7.4, -3, 2, 1.4, '#ffb300') +
    disc(3, -3.4, 3.3, { fill: '#fff', line: '#ff7aa8', w: 0.8 }) +
    stroke('M3-3.4A.7 .7 0 0 1 4.4-3.4A1.4 1.4 0 0 1 1.6-3.4', '#ff7aa8', 0.7) +
    disc(-1.8, 1.8, 0.9, '#4caf50') +
    disc(8.8, -1.6, 0.9, '#4caf50') +
    disc(-11.4, -0.6, 0.8, '#4caf50'),
  // The swirl reaches x 8, well inside the ring, whose inner edge is at 11.
  fishcake: (c1) => disc(0, 0, 12, { fill: '#fff', line: c1, w: 2 }) + stroke(SWIRL, c1, 1.5),
  // The outer arcs are turned by half a circle, not mirrored, so both sweep the same way round.
  // For s 1 the arc goes from 4 -12 to 12.4 -2, for s -1 from -4 12 to -12.4 2. The space in ' 2'
  // separates the numbers; in '-2' the minus sign does that.
  windOrb: (c1, c2, c3) =>
    defs(radial('g', [[0, c3], [0.42, c1, 0.95], [1, c2, 0]])) + // prettier-ignore
    disc(0, 0, 19, 'url(#g)') +
    stroke('M2.4 .6A3.6 3.6 0 0 1-4.6 1.4A6 6 0 0 1 6.4-3.6A8.6 8.6 0 0 1-1 10.4', c3, 1.9) +
    stroke('M1 0A1.6 1.6 0 0 1-1.6-.8A2.8 2.8 0 0 1 3.4-1.6', c3, 1.5) +
    pair((s) =>
      stroke(`M${s * 4} ${s * -12}A12.6 12.6 0 0 1 ${s * 12.4}${s > 0 ? '-2' : ' 2'}`, c3, 1.2, { op: 0.7 }),
    ),
  // Filling, then the coloured tip, then the outline once more. If the first path carried the
  // line, the tip would cover part of it.
  tail: (c1, c2) =>
    path(TAIL, c1) +
    path('M0-18C2-15.2 3.6-12.2 4.8-9.2L2.2-10.4L0-7.6L-2.2-10.4L-4.8-9.2C-3.6-12.2-2-15.2 0-18Z', c2) +
    path(TAIL, { line: c2, w: 0.7, round: true }),
  // Only the white and the lids; the iris is a painter of its own. The opening is 7.7 high to
  // either side of the middle, close to the iris radius of 7.4.
  eyeShell: (c1, c2, c3) =>
    path('M-19 1C-12.6-5-6.4-7.7 0-7.7S12.6-5 19-1C13 5 6.8 7.7 0 7.7S-13 5-19 1Z', {
      fill: c3,
      line: c2,
      w: 1.3,
      round: true,
    }) + stroke('M-14.4-1.2C-9.6-4.4-5-5.6 0-5.6S9.6-4.6 14.4-1.8', c1, 1.1, { op: 0.55 }),
  // One mark, a dot with a hooked tail, is repeated at 120 degrees. The dot is centred 4.2 from
  // the middle, right on the thin ring of that radius.
  iris: (c1, c2) =>
    disc(0, 0, 7.4, { fill: c1, line: c2, w: 0.9 }) +
    disc(0, 0, 4.2, { line: c2, w: 0.5 }) +
    disc(0, 0, 1.7, c2) +
    around(3, 120, disc(0, -4.2, 1.45, c2) + stroke('M1.2-4.4C2.5-4.4 3.3-3.3 2.8-2', c2, 0.8)),
  // The eyes need two passes, because the head belongs between them. The mounds go first and lose
  // their lower halves behind the head, whose edge is near y -10.7 at that place. The yellow
  // eyeballs at y -10.4 follow the head; drawn together with the mounds, they would be cut off
  // too.
  toad: (c1, c2, c3) =>
    pair((s) => oval(s * 13, 17, 6, 2.6, { fill: c1, line: c2, w: 0.7 })) +
    oval(0, 7.6, 16, 11, { fill: c1, line: c2, w: 0.8 }) +
    oval(0, 10.4, 10.4, 7.4, c3) +
    pair((s) => disc(s * 7.8, -10.6, 5, { fill: c1, line: c2, w: 0.8 })) +
    oval(0, -3, 15, 9, { fill: c1, line: c2, w: 0.8 }) +
    pair(
      (s) =>
        disc(s * 7.8, -10.4, 3.6, { fill: '#fff53a', line: c2, w: 0.4 }) +
        oval(s * 7.8, -10.4, 0.8, 2.6, LINE),
    ) +
    stroke('M-11.4-2.4C-7 3.6 7 3.6 11.4-2.4', c2, 1) +
    pair((s) => disc(s * 1.6, -5.2, 0.6, c2)) +
    disc(-11, -5.6, 1.3, { fill: c2, op: 0.3 }) +
    disc(12.6, 4.6, 1.6, { fill: c2, op: 0.3 }),
  // In the templates only x is multiplied by s. A negative y may follow directly, since its minus
  // sign separates the numbers, but a positive y needs the space: for s -1, the start of an ear
  // reads -15.4 0 and its tip -14.6-18.4. The ears come before the face, which hides their bases.
  foxFace: (c1, c2, c3) =>
    pair((s) => path(`M${s * 15.4} 0L${s * 14.6}-18.4L${s * 2.6}-9.6Z`, { fill: c1, line: c2, w: 0.8, round: true })) +
    pair((s) => path(`M${s * 12.8}-5.6L${s * 12.8}-14.4L${s * 6.6}-9.4Z`, c2)) +
    path('M0-10.8C7-10.8 13.4-7.4 17 1C13.6 9.4 6.6 13 0 18C-6.6 13-13.6 9.4-17 1C-13.4-7.4-7-10.8 0-10.8Z', { fill: c1, line: c2, w: 0.8, round: true }) + // prettier-ignore
    pair((s) => path(`M${s * 16.2} 1.4C${s * 10} 2.4 ${s * 5.4} 4.4 ${s * 3} 8.4L0 17.2C${s * 6} 12.6 ${s * 13} 9 ${s * 16.2} 1.4Z`, '#fff3e0')) + // prettier-ignore
    pair((s) => path(`M${s * 3.4} .8C${s * 5}-3.6 ${s * 8.6}-4.6 ${s * 11.4}-3.4C${s * 10} .6 ${s * 6.8} 2 ${s * 3.4} .8Z`, { fill: c3, line: LINE, w: 0.7, round: true })) + // prettier-ignore
    pair((s) => oval(s * 7.4, -1.4, 0.8, 2.1, LINE)) +
    path('M-2 6.4H2L0 9Z', { fill: LINE, line: LINE, w: 0.5, round: true }) +
    stroke('M-5 10.2C-3 12-1 11.4 0 9.6C1 11.4 3 12 5 10.2', LINE, 0.8) +
    path('M-3.4 11.3L-2.6 13.4L-1.8 11.3ZM3.4 11.3L2.6 13.4L1.8 11.3Z', '#fff') +
    pair((s) => stroke(`M${s * 11} 5.6L${s * 18.4} 4.4M${s * 10.6} 7.4L${s * 17.6} 8.4M${s * 9.4} 9.2L${s * 15.4} 12`, c2, 0.6)), // prettier-ignore
  log: (c1, c2, c3) =>
    box(-8, -12, 16, 30, { fill: c1, line: c2, w: 0.8 }, 3) +
    path('M-4.6-6V4M.6-3V14M4.8-7V6', { line: c2, w: 0.8, op: 0.6 }) +
    oval(0, -11.6, 8, 3.7, { fill: c3, line: c2, w: 0.8 }) +
    oval(0, -11.6, 4.2, 1.8, { line: c2, w: 0.6 }),
  // Three nested shapes from the largest to the smallest; in reverse order the outer flame would
  // cover the others.
  fireball: (c1, c2, c3) =>
    path('M-19 1.4C-12-2.6-8-9-1-10.6C-.6-13.4 1.4-16 5-17.4C4.6-14 6.4-11.6 9.6-9.6C13.6-7.2 16-3.4 16 .8C16 7 10.8 11.4 4.6 11.4C-4.6 11.4-10 5-19 1.4Z', c2) + // prettier-ignore
    path(
      'M-12 1.4C-6.6-1.4-4.4-7 2.6-7.6C9-7.8 13-3.6 13 1C13 5.6 9.4 8.6 5 8.6C-2 8.6-5.4 3.4-12 1.4Z',
      c1,
    ) +
    disc(5.6, 1, 6, c3),
  // Full discs of shrinking radius give the rings: 14.4, 10.4, 6.6 and 3, in turn white and c1.
  // The post starts at y 10 and the board ends at 12.4, so the joint is hidden.
  target: (c1, c2) =>
    box(-1.8, 10, 3.6, 9.6, '#8a5a2b', 0.8) +
    disc(0, -2, 14.4, { fill: '#fff', line: c2, w: 0.8 }) +
    disc(0, -2, 10.4, c1) +
    disc(0, -2, 6.6, '#fff') +
    disc(0, -2, 3, c1),
} satisfies Record<string, SpritePainter>;
