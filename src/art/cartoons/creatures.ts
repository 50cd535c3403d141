/*
 * Turns up to three colours into the SVG markup of one figure, as a plain string. Each painter
 * joins its shapes with plus signs, and since SVG paints in document order, the order of the terms
 * is the stacking order: what stands further down covers what came before. Mirrored parts go
 * through pair, whose callback multiplies x positions and tilts by the side sign s, while eyes and
 * cheeks come from the shared face helpers. All figures are drawn around the origin, with y
 * growing downwards, and share no state, so each call stands alone.
 */
import { at, box, disc, oval, pair, path, type SpritePainter, stroke } from '../svg';
import { blush, dotEyes, LINE, sideEyes } from './face';

/**
 * The satisfies check at the end holds every entry to the painter signature yet keeps the exact
 * keys, so looking up a misspelt figure still fails to compile.
 */
export const creatures = {
  // Feet and wings come before the body so that it hides their inner parts. The wings are centred
  // at 11.4, exactly the half width of the body, so about half of each shows. The tilt is s * -18,
  // which leans the two wings in opposite directions.
  penguin: (c1, c2, c3) =>
    pair((s) => oval(s * 4.6, 17.4, 4.4, 1.9, c3)) +
    pair((s) => oval(s * 11.4, 4.4, 2.8, 8, c1, s * -18)) +
    oval(0, 1.6, 11.4, 15.4, c1) +
    oval(0, 5.6, 8.2, 10.8, c2) +
    pair((s) => oval(s * 3.6, -5, 4.6, 4.8, c2)) +
    sideEyes(3.9, -5.6, 2.5) +
    path('M-2.6-2.8H2.6L0 .8Z', { fill: c3, line: c3, w: 0.8, round: true }) +
    blush(6.6, -1.4, 0.7),
  // Tail and body share c1, so their overlap shows no seam. The belly reuses the lower edge of the
  // body, and the flipper has to follow it, or the belly would paint over the flipper's upper
  // part.
  whale: (c1, c2, c3) =>
    stroke('M5-8.6V-13C5-16.6.2-17.6-.8-14.4M5-13C5-16.6 9.8-17.6 10.8-14.4', c3, 2) +
    path(
      'M-13.4-4C-18.6-4.4-20-9.4-18.8-13C-17-10.8-15.4-10.2-14-10C-13-12-11.2-13.2-8.6-13.2C-8.4-9-10-5.4-12.6-3.6Z',
      c1,
    ) + // prettier-ignore
    path('M-14.6-6C-11.6-1-7.6-4.4-2-7C8-11.4 18.6-6 18.6 3C18.6 11 11 15 3 15C-8 15-15.4 8-14.6-6Z', c1) +
    path('M-10.6 8.4C-3 11.4 10 11.6 18.2 5.6C16.4 11.8 10 15 3 15C-2.8 15-7.6 12.8-10.6 8.4Z', c2) +
    path('M2 8C3.6 12 1.6 16.4-3 18C-4.6 14.6-3.4 10.4-.6 7.6Z', c1) +
    disc(10.6, 0.6, 1.4, LINE) +
    stroke('M12 4.2C13.4 5.8 15.6 5.6 16.6 4', LINE, 0.9) +
    oval(8, 3.8, 2, 1.3, { fill: '#ff9aa8', op: 0.6 }),
  // One path holds all five arms as separate M segments, so they share a single stroke. They start
  // at y 4 to 6 and are painted first; the head, hanging down to about 6.45 in the middle, then
  // covers their round beginnings. The cheeks pass c3 to replace the default pink.
  octopus: (c1, c2, c3) =>
    stroke('M-9 4C-11 9-17.6 6.4-17.6 12.4M-5 6C-5 11-11.6 11-9.6 17M0 6C-2 10 3 13 0 18M5 6C5 11 11.6 11 9.6 17M9 4C11 9 17.6 6.4 17.6 12.4', c1, 3.6) + // prettier-ignore
    path('M-11 3C-14-8-8.4-17 0-17S14-8 11 3C9.6 7.6-9.6 7.6-11 3Z', c1) +
    disc(-5.4, -11.6, 1.8, { fill: c2, op: 0.5 }) +
    disc(-1.4, -13.8, 1.1, { fill: c2, op: 0.5 }) +
    sideEyes(4.4, -3.6, 3) +
    stroke('M-2.2 1.6C-1.2 3.4 1.2 3.4 2.2 1.6', LINE, 0.9) +
    blush(8, 0.4, 0.7, c3),
  // The tail is drawn once, off to the right, and the body leaves only its outer part visible.
  // Each ear is built upright around its own origin and then moved and turned as a group, so the
  // inner ear keeps its place in the outer one. The head follows and hides the ear roots.
  bunny: (c1, c2, c3) =>
    disc(8.6, 13.4, 3.2, { fill: '#fff', line: c2, w: 0.5 }) +
    pair((s) =>
      at(
        s * 4,
        -8,
        { turn: s * 8 },
        oval(0, -4.4, 3, 7, { fill: c1, line: c2, w: 0.7 }) + oval(0, -4.2, 1.5, 5, c3),
      ),
    ) + // prettier-ignore
    oval(0, 10, 9, 8.6, { fill: c1, line: c2, w: 0.7 }) +
    pair((s) => oval(s * 5, 17.2, 4.2, 2.2, { fill: c1, line: c2, w: 0.6 })) +
    disc(0, -1.4, 9, { fill: c1, line: c2, w: 0.7 }) +
    dotEyes(3.8, -2.4, 1.4) +
    path('M-1.3 .2H1.3L0 1.7Z', { fill: c3, line: c3, w: 0.5, round: true }) +
    stroke('M-2.2 3.4C-1.4 4.2-.4 4 0 2.4C.4 4 1.4 4.2 2.2 3.4', c2, 0.7) +
    blush(6, 1.2, 0.55, c3),
  // Only two colours are used. The ears precede the head, which covers their lower parts, while
  // the dark eye patches must follow it. Each patch carries a small white disc instead of the
  // usual pupil.
  panda: (c1, c2) =>
    oval(0, 9.4, 10, 9, { fill: c1, line: c2, w: 0.6 }) +
    pair((s) => oval(s * 8.8, 7, 3.2, 6.2, c2, s * -20)) +
    pair((s) => oval(s * 6, 16.6, 4, 3, c2)) +
    pair((s) => disc(s * 8.8, -13, 4, c2)) +
    oval(0, -4.6, 12, 10.2, { fill: c1, line: c2, w: 0.6 }) +
    pair((s) => oval(s * 4.7, -5, 2.7, 3.6, c2, s * 20) + disc(s * 4.4, -5.4, 1.1, '#fff')) +
    oval(0, -1.4, 1.7, 1.2, c2) +
    stroke('M-2.2 1C-1.4 1.9-.4 1.7 0 .2C.4 1.7 1.4 1.9 2.2 1', c2, 0.7),
  // The highlight in each eye sits at s * 4.8 - 0.5. The 0.5 is not multiplied by s, so both
  // highlights shift left, to -5.3 and 4.3, as if lit from one side. The tail and the back spikes
  // come first and vanish behind body and head.
  dino: (c1, c2, c3) =>
    path('M-4 6C-10 8-14 12-18.4 11C-16.6 16.4-10 18.6-3 16Z', { fill: c1, line: c2, w: 0.7, round: true }) +
    path('M-10-8L-10.6-15.4L-4.6-13ZM-4.8-12.6L-1.6-19.4L2.8-13.4ZM3-13.4L8.8-17.2L9.6-9.6Z', {
      fill: c3,
      line: c2,
      w: 0.5,
      round: true,
    }) + // prettier-ignore
    pair((s) => oval(s * 4.6, 17.2, 3.8, 2, { fill: c1, line: c2, w: 0.7 })) +
    oval(0, 9.4, 8.6, 8.6, { fill: c1, line: c2, w: 0.7 }) +
    oval(0, 11, 5.4, 6, { fill: '#fff', op: 0.45 }) +
    pair((s) => oval(s * 8, 8.4, 1.9, 3, { fill: c1, line: c2, w: 0.6 }, s * -40)) +
    oval(0, -4.4, 11.4, 9.8, { fill: c1, line: c2, w: 0.7 }) +
    pair((s) => disc(s * 4.8, -5, 1.7, LINE) + disc(s * 4.8 - 0.5, -5.6, 0.6, '#fff')) +
    stroke('M-3.4-.6C-1.8 1.2 1.8 1.2 3.4-.6', LINE, 0.9) +
    blush(7.8, -1.6, 0.6),
  // The lower hem runs from right to left in six quadratic scallops. The bell is slightly
  // see-through at 0.92, so the tops of the tentacles behind it still show faintly.
  jelly: (c1, c2) =>
    stroke('M-8 2C-11 6-5.4 9-8.4 14M-2.8 3C-5.4 8 .4 11-2.6 18M2.8 3C.4 8 5.8 11 2.8 18M8 2C5 6 11 9 8 14', c2, 1.7, { op: 0.85 }) + // prettier-ignore
    path(
      'M-13 2C-14-9-8-16 0-16S14-9 13 2Q10.8 5 8.6 2.4Q6.4 5.4 4.3 2.6Q2.2 5.6 0 2.8Q-2.2 5.6-4.3 2.6Q-6.4 5.4-8.6 2.4Q-10.8 5-13 2Z',
      { fill: c1, op: 0.92 },
    ) + // prettier-ignore
    stroke('M-8.6-6.4C-7.8-9.6-5.6-12-2.6-12.8', '#fff', 1.5, { op: 0.7 }) +
    dotEyes(4, -2.4, 1.4),
  // A single closed outline whose right half repeats the left with x negated; a point moved on one
  // wing needs its twin moved too.
  gull: (c1) =>
    path('M-17-3C-12.6-8.4-5.4-8 0-.6C5.4-8 12.6-8.4 17-3C12-5 6.6-3.6 2.2 3.4C1 5.2-1 5.2-2.2 3.4C-6.6-3.6-12-5-17-3Z', c1), // prettier-ignore
  bat: (c1) =>
    path('M0-2L-2.8-6.4L-3.6-2.6C-7.4-7.6-13-8.6-18-6.4C-14.6-3.6-14 .6-14.6 4.6C-12 2.2-9.4 2.6-8 5.4C-6.4 3.2-3.8 3.6-2.6 6L0 9.4L2.6 6C3.8 3.6 6.4 3.2 8 5.4C9.4 2.6 12 2.2 14.6 4.6C14 .6 14.6-3.6 18-6.4C13-8.6 7.4-7.6 3.6-2.6L2.8-6.4Z', c1) + // prettier-ignore
    pair((s) => disc(s * 1.4, 0.6, 0.8, '#ffd166')),
  // The pack is 18.8 wide against 14.8 for the torso, so 2 units stick out on either side. A box
  // is placed by its left edge, hence s * 4 - 3.4 for a boot 6.8 wide: the boots span 0.6 to 7.4
  // and -7.4 to -0.6.
  astro: (c1, c2, c3) => {
    const edge = '#aab2c0';
    const suit = { fill: c1, line: edge, w: 0.7 };
    // Stroked twice, because a stroke has no outline of its own: 6 wide in the edge colour, then
    // 4.8 wide in c1, which leaves a rim of 0.6 on each side.
    const arms = 'M-6 6L-12 10.4M6 6L12 10.4';
    return (
      box(-9.4, 0, 18.8, 13.4, '#c9d0dc', 3) +
      stroke(arms, edge, 6) +
      stroke(arms, c1, 4.8) +
      pair((s) => disc(s * 13.4, 11.4, 2.5, c3)) +
      pair((s) => box(s * 3.7 - 2.7, 12, 5.4, 5.6, suit, 1) + box(s * 4 - 3.4, 16.4, 6.8, 3.2, c3, 1.5)) +
      box(-7.4, 1.6, 14.8, 12.6, suit, 4) +
      box(-3.6, 6.4, 7.2, 4.6, c3, 1.2) +
      disc(0, -6.8, 11, suit) +
      box(-8.4, -12.4, 16.8, 11.6, c2, 5.6) +
      stroke('M-5.6-7.4C-5.4-9.2-4.2-10.2-2.4-10.4', '#fff', 1.3, { op: 0.7 })
    );
  },
  // The antenna starts at y -12, one unit below the top of the head, so the head hides its foot.
  // The two chest lamps are written out singly rather than through pair because their colours
  // differ.
  robot: (c1, c2, c3) =>
    path('M0-12V-18', { line: c2, w: 1.2 }) +
    disc(0, -18.6, 2, c3) +
    pair((s) => box(s * 4 - 1.5, 13, 3, 5.4, c2) + box(s * 4.4 - 2.9, 17.2, 5.8, 2.4, c2, 1.1)) +
    stroke('M-7 6L-13 9.4M7 6L13 9.4', c2, 2) +
    pair((s) => disc(s * 14.2, 10.2, 2.3, c3)) +
    box(-8, 2, 16, 12, { fill: c1, line: c2, w: 0.8 }, 2.4) +
    box(-5, 4.8, 10, 5.6, c2, 1.2) +
    disc(-2.2, 7.6, 1.3, c3) +
    disc(2.2, 7.6, 1.3, '#7dffa0') +
    box(-10, -13, 20, 14, { fill: c1, line: c2, w: 0.8 }, 3) +
    box(-7.6, -10.4, 15.2, 8.8, c2, 2) +
    pair((s) => disc(s * 3.6, -7, 1.6, c3)) +
    stroke('M-2.4-3.7H2.4', c3, 0.9),
  // The balls are stacked from the bottom up, each overlapping the one below: the lowest begins at
  // 1.6 and the middle one ends at 7.6. Arms go behind them, scarf and hat in front. The button
  // list needs join(''), or the commas of the array would end up in the markup.
  snowman: (c1, c2, c3) => {
    const snow = { fill: c1, line: '#c9d6e6', w: 0.7 };
    return (
      stroke('M-6-.6L-13.6-5M-11-3.6L-13.8-1.6M6-.6L13.6-5M11-3.6L13.8-1.6', '#6a4a2a', 1) +
      disc(0, 10.6, 9, snow) +
      disc(0, 0.6, 7, snow) +
      disc(0, -8.4, 5.6, snow) +
      [5, 9, 13].map((y) => disc(0, y, 0.9, c2)).join('') +
      stroke('M3-3.4L5.4 2.4', c3, 2.2) +
      stroke('M-5-4.6Q0-1.8 5-4.6', c3, 2.4) +
      box(-6.4, -13.6, 12.8, 1.8, c2, 0.9) +
      box(-4.2, -19.4, 8.4, 6.4, c2, 0.8) +
      pair((s) => disc(s * 2.1, -9.6, 0.8, c2)) +
      path('M0-8.4L6.6-7.2L0-6.6Z', '#ff8a2a')
    );
  },
} satisfies Record<string, SpritePainter>;
