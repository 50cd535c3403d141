/*
 * Paints plain signs, flowers, faces and pixel pictures as SVG strings around the origin. Painters
 * take up to three colours by position, and an underscore holds the place of one that goes unused.
 * The strings are joined from back to front, so moving a term can hide a shape. Pictures on a grid
 * are worked out cell by cell from small tables, the others are written as outlines.
 */
import { starPath } from '../kit';
import { around, at, box, curve, disc, oval, path, type SpritePainter, stroke } from '../svg';

/**
 * Spans -12 to 12 across and -11 to 10 down. Four painters below draw it, envelope among them in a
 * smaller size, so a changed point shows up in all four.
 */
export const HEART =
  'M0 10C-7 5.2-12 1.2-12-4C-12-8.2-9.2-11-5.5-11C-3-11-1.2-9.8 0-7.5C1.2-9.8 3-11 5.5-11C9.2-11 12-8.2 12-4C12 1.2 7 5.2 0 10Z';

/**
 * Six rows of seven cells, 1 for a filled one. pixHeart centres them with the offsets 3.5 and 3,
 * so a grid of another size needs other offsets.
 */
const PIXELS = ['0110110', '1111111', '1111111', '0111110', '0011100', '0001000'];
const NEAR = [-2, -1, 0, 1, 2];

/** Cells overlap a little, or seams would show between them. */
function flowerCell(column: number, row: number, color: string): string {
  // The step is 3.6 and the cell 3.7, which gives an overlap of 0.1. Column 0, row 3 gives x =
  // -1.8 and y = 10.8 - 9 = 1.8.
  return box(tenth(3.6 * column - 1.8), tenth(3.6 * row - 9), 3.7, 3.7, color);
}

/**
 * Products of decimals can end in a long tail of digits; this trims it before the number goes into
 * the markup.
 */
function tenth(value: number): number {
  return Math.round(value * 10) / 10;
}

export const shapes = {
  heart: (c1) => path(HEART, c1),
  heartOpen: (c1) => path(HEART, { line: c1, w: 2.4, round: true }),
  arrowHeart: (c1, _, c3) =>
    path(HEART, c1) +
    stroke('M-17 9L15 -10M8.4 -9.6L15 -10L12 -4.2M-14 7.2L-19 6.4M-14 7.2L-15.6 12', c3, 1.8),
  sparkle: (c1) =>
    path('M0-12C.9-3.6 3.6-.9 12 0C3.6.9.9 3.6 0 12C-.9 3.6-3.6.9-12 0C-3.6-.9-.9-3.6 0-12Z', c1),
  star: (c1) => path(starPath(5, 12, 5.2), { fill: c1, line: c1, w: 1.6, round: true }),
  dot: (c1) => disc(0, 0, 4, c1),
  ring: (c1) => disc(0, 0, 8, { line: c1, w: 3 }),
  squiggle: (c1) => stroke(curve([[-12, 0], [-6.5, -5, 'h'], [3, 5, 'h'], [12, -2]]), c1, 2.6), // prettier-ignore
  moon: (c1) =>
    path('M4-11C-3.5-13-10.9-7.6-10.9 0C-10.9 7.6-3.5 13 4 11C-3 8.6-7 5-7 0C-7-5-3-8.6 4-11Z', c1),
  zz: (c1) => stroke('M-8-8H-1L-8-1H-1M2 2H9L2 9H9', c1, 2.2),
  plus: (c1) => stroke('M0-8V8M-8 0H8', c1, 3.2),
  bolt: (c1) => path('M3-13L-8 2H-1L-4 13L8-3H1Z', { fill: c1, line: c1, w: 1 }),
  // The ends of the arc lie 14 apart, twice its radius of 7, so it is an exact half circle.
  drop: (c1) => path('M0-11C2.4-6.4 7-1 7 4A7 7 0 0 1-7 4C-7-1-2.4-6.4 0-11Z', c1),
  note: (c1) =>
    path('M-3 7.4V-9L9-12V4.4', { line: c1, w: 2.4 }) +
    oval(-6.5, 8, 4.2, 3.3, c1, -18) +
    oval(5.5, 5, 4.2, 3.3, c1, -18),
  // Column 0 starts at -3.5 * 3.4 = -11.9 and column 6 ends at 8.5 + 3.5 = 12, so the heart is
  // centred to within a tenth.
  pixHeart: (c1) =>
    PIXELS.flatMap((cells, row) =>
      [...cells].map((on, column) =>
        on === '1' ? box(tenth((column - 3.5) * 3.4), tenth((row - 3) * 3.4), 3.5, 3.5, c1) : '',
      ),
    ).join(''),
  // Of the 25 pairs from NEAR, those within two steps of 0,0 form a diamond of 13; dropping 0,0
  // itself leaves 12 in c1. Rows 3 to 5 go on below it in c3.
  pixFlower: (c1, _, c3) =>
    NEAR.flatMap((row) => NEAR.map((column) => [column, row] as const))
      .filter(([column, row]) => Math.abs(column) + Math.abs(row) <= 2 && (column || row))
      .map(([column, row]) => flowerCell(column, row, c1))
      .join('') +
    box(-1.8, -10.8, 3.7, 3.7, c3) +
    [flowerCell(0, 3, c3), flowerCell(0, 4, c3), flowerCell(0, 5, c3)].join('') +
    flowerCell(-1, 4, c3) +
    flowerCell(1, 5, c3),
  // Eight times 45, like nine times 40 in daisy, makes a full 360, so change count and angle
  // together.
  sun: (c1) => disc(0, 0, 7.5, c1) + around(8, 45, stroke('M0-10V-13.5', c1, 2.4)),
  daisy: (c1, _, c3) => around(9, 40, oval(0, -7.5, 3.2, 6, c1)) + disc(0, 0, 4.5, c3),
  tulip: (c1, _, c3) =>
    path('M0 1V14', { line: c3, w: 1.8 }) +
    path('M0 13.4C-7 13-9.2 8.6-9.6 4C-4.8 4.6-1 7.6 0 13.4Z', c3) +
    path('M0 5C-5.4 5-8 1.4-8-2.4C-8-5-7.6-7.4-7.2-9.4L-3.6-5.4L0-11L3.6-5.4L7.2-9.4C7.6-7.4 8-5 8-2.4C8 1.4 5.4 5 0 5Z', c1), // prettier-ignore
  rose: (c1, c2, c3) =>
    path('M-4 6C-7.6 3.4-13 4.6-15 9.6C-10.8 12-5.6 11.6-3 8Z', c3) +
    path('M4 6C7.6 3.4 13 4.6 15 9.6C10.8 12 5.6 11.6 3 8Z', c3) +
    disc(0, 0, 9, c1) +
    stroke('M.4-.4C-.8-1.4-2.5.2-1.6 1.9C-.4 3.9 3.2 3 3.3.1C3.4-3.2-.8-4.8-3.6-2.9', c2, 1.2) +
    stroke('M-6.4-3.2C-7.6 1.2-5.4 5.4-1.4 6.4M6.2-4C7.8 0 6.6 4.2 3.4 6', c2, 1.2),
  cloud: (c1) =>
    path('M-10.7 6A4.8 4.8 0 0 1-10.2-3.6A6.8 6.8 0 0 1 .4-5A6.2 6.2 0 0 1 10.6-3.4A4.75 4.75 0 0 1 10.7 6Z', c1), // prettier-ignore
  wave: (c1) =>
    path('M-14 4C-12.6-.6-9.4-2-6.6.6C-5-5-.8-9 5-9C9.4-9 12-6.4 12-3C10.4-5 6.4-4.6 6 0C6.6 2.6 9.6 4 14 4Z', c1), // prettier-ignore
  shell: (c1, c2) =>
    path('M0 10L-12-2C-12.4-6-9.4-8.2-6.6-7.6C-5.4-10.6-2-11.4 0-9.6C2-11.4 5.4-10.6 6.6-7.6C9.4-8.2 12.4-6 12-2Z', c1) + // prettier-ignore
    path('M0 10L-7-7M0 10V-9M0 10L7-7', { line: c2, w: 1.1 }),
  eye: (c1, c2, c3) =>
    path('M-9-6.8L-11-10.6M-3.4-8.6L-4.4-12.8M3.4-8.6L4.4-12.8M9-6.8L11-10.6', { line: c1, w: 1.4 }) +
    path('M-14 0C-9-6-4.6-8.4 0-8.4C4.6-8.4 9-6 14 0C9 6 4.6 8.4 0 8.4C-4.6 8.4-9 6-14 0Z', {
      fill: c2,
      line: c1,
      w: 1.8,
    }) + // prettier-ignore
    disc(0, 0, 5.8, c3) +
    disc(0, 0, 2.6, c1) +
    disc(-1.8, -1.8, 1.1, c2),
  lips: (c1, c2) =>
    path('M-13 0C-9-2.6-6.2-7-3.6-7C-1.9-7-1-5.6 0-4.5C1-5.6 1.9-7 3.6-7C6.2-7 9-2.6 13 0C9.4 5.6 5 8 0 8C-5 8-9.4 5.6-13 0Z', c1) + // prettier-ignore
    stroke('M-13 0C-8-.2-4.6-1.4 0 .4C4.6-1.4 8-.2 13 0', c2, 1.2) +
    path('M-7-3.4C-5.8-4.8-4.8-5.4-3.6-5.3', { line: c2, w: 0.9, op: 0.8 }),
  smile: (c1, c2) =>
    disc(0, 0, 11, c1) +
    oval(-3.8, -2.5, 1.4, 2.4, c2) +
    oval(3.8, -2.5, 1.4, 2.4, c2) +
    stroke('M-6 2.5C-3.6 7.6 3.6 7.6 6 2.5', c2, 1.6),
  wink: (c1, c2) =>
    disc(0, 0, 11, c1) +
    path('M-6.4-1.8C-5.4-4.4-2.4-4.4-1.4-1.8', { line: c2, w: 1.5 }) +
    oval(3.8, -2.5, 1.4, 2.4, c2) +
    path('M-6 2H6A6 6 0 0 1-6 2Z', c2),
  shock: (c1, c2) =>
    disc(0, 0, 11, c1) + disc(-4, -3, 2.2, c2) + disc(4, -3, 2.2, c2) + oval(0, 5, 2.6, 3.2, c2),
  lol: (c1, c2) =>
    disc(0, 0, 11, c1) +
    stroke('M-6.6-5.2L-2.6-3L-6.6-.8M6.6-5.2L2.6-3L6.6-.8', c2, 1.5) +
    path('M-6.5 2H6.5C6 6.4 3.6 8.4 0 8.4C-3.6 8.4-6 6.4-6.5 2Z', c2),
  planet: (c1, c2, c3) =>
    disc(0, 0, 9, c1) +
    path('M-7-4.4C-3-2.8 3-2.8 7-4.4', { line: c2, w: 1.1, op: 0.6 }) +
    oval(0, 0, 16, 4.5, { line: c3, w: 2.4 }, -20),
  envelope: (c1, c2, c3) =>
    box(-13, -8.5, 26, 17, c1, 2) +
    path('M-12.4-7.8L0 2L12.4-7.8', { line: c2, w: 1.3 }) +
    at(0, 2, { sx: 0.33 }, path(HEART, c3)),
} satisfies Record<string, SpritePainter>;
