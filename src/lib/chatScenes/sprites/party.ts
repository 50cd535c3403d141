/*
 * Paints party things as SVG text from fixed coordinates around the origin. Each painter joins its
 * shapes from back to front, so the order of the terms decides what covers what. Nothing here is
 * random: even the disco ball's tiles come from arithmetic on their positions, so equal arguments
 * give equal text, which lets spriteXml keep the results.
 */
import { r1 } from '#/art/kit';
import {
  box,
  defs,
  disc,
  linear,
  mirrored,
  oval,
  pair,
  path,
  radial,
  type SpritePainter,
  stroke,
} from '#/art/svg';
import { soft } from './sky';

const TILES = ['#ffffff', '#9fb4ff', '#ff9ad5', '#ffe38a', '#8af5ff'];

/** The mirrors of a disco ball, row by row. */
function mirrors(): string {
  let tiles = '';
  for (let y = -15; y <= 15; y += 5) {
    // Half the ball's width at this row, with 324 as the square of its radius 18: 18 at y 0, about
    // 9.95 at y 15.
    const half = Math.sqrt(Math.max(0, 324 - y * y));
    for (let x = -half + 1; x < half - 3; x += 5) {
      // Colour and opacity follow from the position. The absolute value keeps the remainder from
      // being negative, and the 5 must match the number of TILES. At y 0 the first x is -17, so 51
      // % 5 picks the second colour.
      const fill = TILES[Math.abs(Math.round(3 * x + 7 * y)) % 5]!;
      tiles += box(r1(x), y, 4, 4, { fill, op: r1(0.35 + 0.12 * (Math.abs(Math.round(x + y)) % 5)) });
    }
  }
  return tiles;
}

export const party = {
  balloon: (c1) =>
    stroke('M0 13C3 15-3 17 0 20', '#8a8a8a', 0.8) +
    path('M0 10.4L2.6 13.6H-2.6Z', c1) +
    path('M0 11C-7 8-13 1-13-6C-13-13-7-18 0-18S13-13 13-6C13 1 7 8 0 11Z', c1) +
    oval(-5.6, -9.6, 2.6, 4.4, { fill: '#fff', op: 0.5 }, 25),
  confetti: (c1) => box(-6, -3, 12, 6, c1, 1),
  streamer: (c1) => stroke('M-8-10C2-14 8-6 0-2C-9 2-8 11 2 10', c1, 3.2),
  soap: () =>
    defs(linear('g', [[0, '#ff9ad5'], [0.5, '#9ae6ff'], [1, '#fff59a']], { x2: 1, y2: 1 })) + // prettier-ignore
    disc(0, 0, 18, { fill: '#fff', fillOp: 0.18, line: 'url(#g)', w: 2.2 }) +
    stroke('M-12.6-4C-11.6-8.6-8.6-11.6-4.6-12.8', '#fff', 2.6),
  note: (c1) =>
    stroke('M-4 11V-11L12-15V7M-4-4L12-8', c1, 3) +
    oval(-8, 11.6, 5, 4, c1, -18) +
    oval(8, 7.6, 5, 4, c1, -18),
  // The tiles at a row's ends can stick out past the round edge, so they are clipped to a disc of
  // the ball's own radius.
  disco: () =>
    defs(
      radial('g', [[0, '#fff'], [0.6, '#b8c0d8'], [1, '#5c6178']]), // prettier-ignore
      `<clipPath id="ball">${disc(0, 0, 18, '#fff')}</clipPath>`,
    ) +
    disc(0, 0, 18, 'url(#g)') +
    `<g clip-path="url(#ball)">${mirrors()}</g>`,
  eq: (c1) => box(-5, -20, 10, 40, c1, 3),
  burst: (c1) =>
    soft([[0, '#fff', 0.8], [0.35, c1, 0.35], [1, c1, 0]], disc(0, 0, 9, 'url(#g)')) + // prettier-ignore
    Array.from({ length: 24 }, (_, i) => {
      const angle = (2 * Math.PI * i) / 24;
      // Long and short rays alternate, 15 degrees apart, each starting 6 from the centre. Ray 6
      // points straight down from 0 6 to 0 18, and its dot sits 1.6 further out, at 0 19.6.
      const end = i % 2 ? 14 : 18;
      const on = (radius: number) => [r1(radius * Math.cos(angle)), r1(radius * Math.sin(angle))] as const;
      const [x, y] = on(end + 1.6);
      return stroke(`M${on(6).join(' ')}L${on(end).join(' ')}`, c1, 0.9) + disc(x, y, 1, '#fff');
    }).join(''),
  // The glow lies behind everything. The two dark bands overlap the body's top and bottom by less
  // than a unit, which closes the gap to the paper.
  chochin: (c1) =>
    soft([[0, '#ffd27a', 0.55], [1, '#ffd27a', 0]], disc(0, 2, 19, 'url(#g)')) + // prettier-ignore
    box(-0.5, -20, 1, 11, '#2b1a14') +
    box(-5, -11.4, 10, 3, '#2b1a14', 0.8) +
    oval(0, 2, 9.5, 11, c1) +
    stroke('M-8.4-3C-4-1.4 4-1.4 8.4-3M-9.4 2C-4 4 4 4 9.4 2M-8.4 7C-4 9 4 9 8.4 7', '#000', 0.8, {
      lineOp: 0.28,
    }) +
    oval(-4.4, 0, 1.5, 6, { fill: '#fff', op: 0.28 }, 8) +
    box(-5, 12, 10, 3, '#2b1a14', 0.8),
  // The same outline is drawn twice: wide and faint for the glow, then thin and full for the tube.
  neonSign: (c1) =>
    box(-14, -7, 28, 14, { line: c1, w: 5, lineOp: 0.28 }, 3.5) +
    box(-14, -7, 28, 14, { line: c1, w: 1.5 }, 3.5) +
    stroke('M-6-2.4H5M-9 2.4H9', '#fff', 1.3, { op: 0.9 }),
  // The stick starts at 2, inside the sweet, whose disc reaches down to 5 and hides the joint.
  lolly: (c1, c2) =>
    box(-1, 2, 2, 18, { fill: '#fff', line: '#e5d5e0', w: 0.5 }, 1) +
    disc(0, -6, 11, c1) +
    stroke('M0-6C2-8 5-5.4 3.4-2.8C1.4.4-4 0-5.4-4C-6.8-8.8-2.4-12.6 2.4-12C7.4-11.4 9.8-6.4 8.6-2', c2, 2) +
    oval(-5, -11, 2.6, 1.6, { fill: '#fff', op: 0.5 }, -35),
  gumdrop: (c1) =>
    path('M-9 5.6C-9-4-5.4-9 0-9S9-4 9 5.6C9 7.4 8 8 6.6 8H-6.6C-8 8-9 7.4-9 5.6Z', c1) +
    stroke('M-6.6 4.6C-3 6 3 6 6.6 4.6', '#fff', 1, { op: 0.45 }) +
    disc(-3, -2, 0.9, { fill: '#fff', op: 0.7 }) +
    disc(2.6, -4.4, 0.9, { fill: '#fff', op: 0.7 }) +
    disc(3.4, 1, 0.9, { fill: '#fff', op: 0.7 }),
  wand: (c1) =>
    box(-1.4, 2, 2.8, 16, { fill: '#fff', line: '#f3a6d0', w: 0.8 }, 1.4) +
    path('M0-17L4-8.6L14-6L7-.4L8.6 10.6L0 4.6L-8.6 10.6L-7-.4L-14-6L-4-8.6Z', {
      fill: c1,
      line: '#fff',
      w: 1.6,
      round: true,
    }) +
    disc(0, -3, 2.4, { fill: '#fff', op: 0.8 }),
  doodleStar: (c1) =>
    path('M0-14L4.4-4.6L14.4-3.6L6.8 3L9.4 13L.2 7.6L-8.8 13.2L-6.6 3.2L-14.2-3.8L-4.2-4.8Z', {
      line: c1,
      w: 3.4,
      round: true,
    }),
  // Horns come first so that the body hides their roots, and the teeth come last, over the mouth.
  // The pupils are shifted by the same 0.6 rather than mirrored, so both eyes look the same way.
  monster: (c1, c2) =>
    mirrored(path('M4-13.4C5-17 7-19 10-20C11.4-16.4 11-13 9.4-9.4Z', c2)) +
    path(
      'M-13 10V-3C-13-11-7.4-16 0-16S13-11 13-3V10C13 11.4 11.6 12.4 10.4 11.6L8 10L4.6 12L0 10L-4.6 12L-8 10L-10.4 11.6C-11.6 12.4-13 11.4-13 10Z',
      c1,
    ) +
    pair((s) => disc(s * 5, -3, 4.6, '#fff') + disc(s * 5 + 0.6, -2.4, 2.1, '#2b1b3d')) +
    path('M-7 3.4H7C6.6 7.4 3.6 9 0 9S-6.6 7.4-7 3.4Z', '#2b1b3d') +
    pair((s) => path(`M${s * 4.6} 3.4H${s * 2}L${s * 3.3} 6.2Z`, '#fff')),
} satisfies Record<string, SpritePainter>;
