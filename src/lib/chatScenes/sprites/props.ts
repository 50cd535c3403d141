/*
 * Paints assorted objects as SVG text around the origin, each as a stack of shapes from back to
 * front. Most are fixed drawings that differ only in colour. The exception is the column of code
 * blocks, whose small irregularities come from a seeded generator, so it too gives the same text
 * for the same colour.
 */
import { r1, rng } from '#/art/kit';
import { ghostBody } from '#/art/motifs/things';
import { around, at, box, disc, oval, path, poly, type SpritePainter, stroke, text } from '#/art/svg';
import { between } from '../canvas';
import { soft } from './sky';

export const props = {
  // The far fold and the dimmer wing are painted before the near wing, and the crease goes on
  // last, along their shared edge from 17 -10 to -4 4.6.
  plane: (c1) =>
    poly([[-4, 4.6], [-3.4, 13], [2, 7.4]], '#b6c4d8') + // prettier-ignore
    poly(
      [
        [17, -10],
        [-1.6, 5.6],
        [7, 12],
      ],
      { fill: c1, fillOp: 0.75, line: '#6f86b3', w: 0.8, lineOp: 0.5, round: true },
    ) + // prettier-ignore
    poly(
      [
        [17, -10],
        [-17, -2.4],
        [-4, 4.6],
      ],
      { fill: c1, line: '#6f86b3', w: 0.8, round: true },
    ) + // prettier-ignore
    stroke('M17-10L-4 4.6', '#9fb0c8', 0.8),
  code: (c1) => {
    // The seed depends only on the length of the colour's text: a seven-character hex colour gives
    // 98, so all such colours share one pattern.
    const next = rng(13 * c1.length + 7);
    return Array.from({ length: 9 }, (_, i) => {
      const x = -1.8 + between(next, -0.4, 0.4);
      const width = 2.4 + 1.4 * next();
      // Opacity climbs from 0.15 at the top to 0.95 at the bottom, and the last block turns nearly
      // white, so the column reads as falling with a bright head.
      const paint = { fill: i === 8 ? '#eaffea' : c1, op: r1(0.15 + 0.1 * i) };
      return box(r1(x), r1(-18 + 4.2 * i), r1(width), 3.2, paint, 0.5);
    }).join('');
  },
  blob: (c1) =>
    soft(
      [[0, c1], [0.7, c1, 0.9], [1, c1, 0]], // prettier-ignore
      path(
        'M-1-19C8-20 18-12 18.4-2C18.8 9 11 18.6 1 19C-10 19.4-18.6 12-18.8 1C-19-10-11-18-1-19Z',
        'url(#g)',
      ),
    ),
  coin: () =>
    disc(0, 0, 14, '#f7c948') +
    disc(0, 0, 11, { line: '#c8871a', w: 2 }) +
    box(-2, -7, 4, 14, '#c8871a') +
    box(-7.6, -7.6, 3, 3, '#fff4c2'),
  // The outline moves only in horizontal and vertical steps to look like pixels; the blue strip
  // covers its lowest 2 units as shade.
  pixCloud: () =>
    path('M-18 6V2H-16V-2H-12V-4H-8V-8H2V-4H6V-6H12V-2H16V2H18V6Z', '#fff') + box(-18, 4, 36, 2, '#9fc4ff'),
  zzz: (c1) => text(0, 6, 'z', c1, { size: 18 }),
  steam: (c1) => stroke('M0 16C-6 10 6 6 0 0S6-11 0-18', c1, 2.4, { op: 0.8 }),
  ghost: (c1) => at(0, 0, { sx: 1.4 }, ghostBody(c1, '#2b1a3d', c1)),
  // The masts go down to 9, and the hull is painted after them and the sails, so it covers their
  // feet.
  ship: () =>
    path('M-6.8-17H-5.2V9H-6.8ZM6.2-12H7.8V9H6.2Z', '#4a2c17') +
    path('M-5.2-17L3-14.6L-5.2-12.2Z', '#e03131') +
    path('M-15-10C-10-11.6-3-11.6 1.6-10C3-4 2.4 1-.4 5.4C-5 4-10 4-14 5.4C-11.6 1-12-5-15-10Z', {
      fill: '#fff6e0',
      line: '#d9c9a0',
      w: 0.7,
      round: true,
    }) +
    path('M2.6-7C6-8 10-8 13.4-7C14.6-2.6 14.2 1.6 12 5C9-4 6 4 3.4 5C4.8 1 4.6-3 2.6-7Z', {
      fill: '#fff6e0',
      line: '#d9c9a0',
      w: 0.7,
      round: true,
    }) +
    disc(-6, -3, 1.4, '#222') +
    path('M-18 7.4C-12 9.4 10 9.4 18.6 5.4C17.6 11 15 15.4 11.4 17H-10C-14 15.4-17 11.6-18 7.4Z', {
      fill: '#7b4a2b',
      line: '#4a2c17',
      w: 0.9,
      round: true,
    }) +
    stroke('M-15.6 11.6C-9 13.2 9 13 15.6 10.4', '#a9733f', 1.2),
  shuriken: (c1) =>
    poly([[0, -17], [3.5, -3.5], [17, 0], [3.5, 3.5], [0, 17], [-3.5, 3.5], [-17, 0], [-3.5, -3.5]], { fill: c1, line: '#1c2230', w: 1.2, round: true }) + // prettier-ignore
    disc(0, 0, 3, '#1c2230') +
    disc(0, 0, 1.2, c1),
  // Eight teeth stand 45 degrees apart from 10 to 17 units out. The disc of radius 12 follows and
  // hides their inner ends, so they seem to grow from the rim.
  gear: (c1) =>
    around(8, 45, box(-3, -17, 6, 7, c1, 1.2)) +
    disc(0, 0, 12, { fill: c1, line: '#000', w: 1.4, lineOp: 0.18 }) +
    disc(0, 0, 5, { fill: '#fff', op: 0.9 }),
  bulb: (c1) =>
    soft([[0, c1, 0.6], [1, c1, 0]], disc(0, 0, 20, 'url(#g)')) + // prettier-ignore
    path('M-4 8C-4 4-9 2-9-3.4C-9-8.6-5-12 0-12S9-8.6 9-3.4C9 2 4 4 4 8Z', {
      fill: c1,
      line: '#fff',
      w: 1.2,
      round: true,
    }) +
    box(-4.6, 9, 9.2, 3.4, '#9aa5b8', 1.4) +
    oval(0, 13.4, 2.4, 1, '#9aa5b8') +
    stroke('M-5.4-3.4C-5.4-6.2-3.8-8-1.4-8.4', '#fff', 1.6, { op: 0.8 }),
} satisfies Record<string, SpritePainter>;
