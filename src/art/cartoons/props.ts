/*
 * Paints single objects, from balloons and drinks to plants and instruments, as SVG strings around
 * the origin. Each painter joins its shapes from back to front and keeps no state. The whole egg
 * and its two broken halves share path pieces and spots, so that they match when one takes the
 * place of the other. Colours that belong to a material, such as wood or leaf stems, are fixed,
 * and the arguments fill the rest.
 */
import { at, box, disc, oval, pair, path, poly, type SpritePainter, stroke } from '../svg';
import { blush, dotEyes, LINE } from './face';

/**
 * Shared by the pumpkin stem and the stalk of the cherry on the cupcake.
 */
const STEM = '#4a8a2a';
/** Where a hatching egg breaks; its halves meet here. */
const CRACK = 'L9.3-2L4.7 3L0-2L-4.7 3L-9.3-2L-14 3';
/**
 * Left open, without a Z, and ending at 14 3, so that either the foot or the crack can be appended
 * directly.
 */
const SHELL_TOP = 'M-14 3C-14-8-7-17 0-17S14-8 14 3';
/**
 * Begins with a curve and no M, so it works only after a path that has arrived at 14 3. It leads
 * back to -14 3, where the top began.
 */
const SHELL_FOOT = 'C14 12 8 18 0 18S-14 12-14 3';

/**
 * Used by the whole egg and its top half. The spots end at y -5 and -3, above the highest corners
 * of the crack at -2, so none is cut by it.
 */
const topSpots = (color: string) => oval(-5.4, -8, 2.4, 3, color, 16) + oval(5.6, -5.6, 2, 2.6, color, -14);
/**
 * The counterpart for the whole egg and the lower half; these spots start below y 6, clear of the
 * lowest crack corners at 3.
 */
const footSpots = (color: string) => oval(-6.4, 9, 2.6, 2.2, color) + oval(5, 12, 2.8, 2, color, -10);

export const props = {
  // The one drawing here made of text, so its exact look depends on the fonts at hand. It is
  // centred across by its anchor, while y is the baseline: capitals at size 17 are about 12 high,
  // and 6 puts their middle near the origin.
  laugh: (c1) =>
    `<text x="0" y="6" font-size="17" font-weight="900" font-family="Arial Black, Arial, sans-serif" text-anchor="middle" fill="${c1}">HA</text>`, // prettier-ignore
  hotAir: (c1, c2, c3) =>
    path('M-3.2 9.6L-3 14.4M3.2 9.6L3 14.4', { line: '#6a4a2a', w: 0.7 }) +
    path('M0-19C8.6-19 14-13 14-6C14 1.4 6.6 5.6 4 10.4H-4C-6.6 5.6-14 1.4-14-6C-14-13-8.6-19 0-19Z', c1) +
    path('M0-19C4-19 6.4-13 6.4-6C6.4 1.4 3 5.6 1.8 10.4H-1.8C-3 5.6-6.4 1.4-6.4-6C-6.4-13-4-19 0-19Z', c2) +
    path('M-13.8-7.6Q0-2.4 13.8-7.6C14.2-6 14-4.2 13.4-2.8Q0 2.4-13.4-2.8C-14-4.2-14.2-6-13.8-7.6Z', c3) +
    stroke('M-9.6-10.6C-8.6-13-6.8-14.8-4.6-15.8', '#fff', 1.6, { op: 0.5 }) +
    box(-3.8, 14, 7.6, 5.2, { fill: '#b8844a', line: '#6a4a2a', w: 0.6 }, 1.2),
  // The stem comes first and the fruit hides its foot. Eyes and mouth have a line in their own
  // fill colour, which rounds the corners and widens the shapes by half the line width.
  pumpkin: (c1, c2, c3) =>
    path('M-1.6-9C-1.4-12-2.6-13.6-4-14.6L-.6-16.4C1.4-14.6 2-12 1.8-9Z', STEM) +
    path('M0-9.6C4-12 9.6-11.6 13-8C18.4-2 17.4 9.6 11 13.8C7.4 16 3.4 15.4 0 14C-3.4 15.4-7.4 16-11 13.8C-17.4 9.6-18.4-2-13-8C-9.6-11.6-4-12 0-9.6Z', { fill: c1, line: c2, w: 0.9, round: true }) + // prettier-ignore
    path('M-5.4-10.4C-10-4-10 9-5.4 14.8M5.4-10.4C10-4 10 9 5.4 14.8', { line: c2, w: 0.8, op: 0.5 }) +
    path('M-8.8 0L-5.2-5.4L-2.4 .4ZM8.8 0L5.2-5.4L2.4 .4Z', { fill: c3, line: c3, w: 0.6, round: true }) +
    path('M-9.6 4L-6.6 5.4L-4.6 3.8L-2 6L0 4.4L2 6L4.6 3.8L6.6 5.4L9.6 4C8 9 4 11.2 0 11.2S-8 9-9.6 4Z', { fill: c3, line: c3, w: 0.5, round: true }), // prettier-ignore
  boba: (c1, c2, c3) =>
    at(2, -8, { turn: 10 }, box(-1.5, -11.6, 3, 16, { fill: c3, line: c2, w: 0.5 }, 0.8)) +
    path('M-10-6H10L7.8 16.4C7.6 18 6.6 18.6 5.4 18.6H-5.4C-6.6 18.6-7.6 18-7.8 16.4Z', {
      fill: c1,
      line: c2,
      w: 0.8,
      round: true,
    }) + // prettier-ignore
    path('M-10-6C-9.6-11.4-5.4-14 0-14S9.6-11.4 10-6Z', {
      fill: '#fff',
      fillOp: 0.6,
      line: c2,
      w: 0.8,
      round: true,
    }) +
    box(-11.2, -7.2, 22.4, 2.4, { fill: '#fff', line: c2, w: 0.6 }, 1.2) +
    [
      [-4.4, 15.6],
      [0, 16],
      [4.4, 15.6],
      [-2.2, 12.6],
      [2.4, 12.6],
    ]
      .map(([x, y]) => disc(x!, y!, 1.7, c2))
      .join('') + // prettier-ignore
    dotEyes(3.8, 1.6, 1.3) +
    stroke('M-1.8 3.8C-1 5.2 1 5.2 1.8 3.8', LINE, 0.9) +
    blush(6.4, 4.2, 0.7),
  // The icing hangs to y 6 over the wrapper, which starts at 4. The cherry follows both the icing
  // and the stalk: its disc spans -14 to -8 and so covers the stalk's lower end at -13 as well as
  // the top of the icing.
  cupcake: (c1, c2, c3) =>
    path('M-10 4H10L7.4 18H-7.4Z', { fill: c2, line: c2, w: 1, round: true }) +
    path('M-4.8 5L-3.6 17.6M0 5V17.6M4.8 5L3.6 17.6', { line: '#fff', w: 1, op: 0.5 }) +
    path(
      'M-10.4 6C-14.4 5.4-14.4-.6-10-1.4C-11-5.4-7.4-7.6-5-6.6C-5-10.4 5-10.4 5-6.6C7.4-7.6 11-5.4 10-1.4C14.4-.6 14.4 5.4 10.4 6Z',
      { fill: c1, line: '#fff', w: 0.6, round: true },
    ) + // prettier-ignore
    path('M.4-13C.6-15.6 2-17.4 4.4-18.2', { line: STEM, w: 0.9, round: true }) +
    disc(0, -11, 3, c3) +
    stroke('M-6.4 1.4L-4.6 .4', '#fff', 1.3) +
    stroke('M.6-3.6L2.4-2.8', '#ffd23d', 1.3) +
    stroke('M5.8 2.8L7.4 1.6', '#5ec8e5', 1.3),
  // The band ends at 13 on either side, and each cup is 7 wide from s * 13 - 3.5, so it is centred
  // on the band and covers its end.
  headphones: (c1, c2) =>
    path('M-13 4V0C-13-8.4-7.4-14 0-14S13-8.4 13 0V4', { line: c1, w: 3 }) +
    pair((s) => box(s * 13 - 3.5, 1, 7, 12, { fill: c2, line: c1, w: 1.2 }, 3)),
  // The centre hole is a disc in the record's own colour, not a real opening, so nothing behind
  // the record shows through.
  vinyl: (c1, c2, c3) =>
    disc(0, 0, 18, c1) +
    [14.4, 11.6, 9].map((r) => disc(0, 0, r, { line: c2, w: 0.6 })).join('') +
    stroke('M-13.6-6.4C-12-10.2-9-13-5.4-14.2', '#fff', 1.6, { op: 0.4 }) +
    disc(0, 0, 5.6, c3) +
    disc(0, 0, 1, c1),
  // The sails begin 1.4 from the middle while the mast is 0.6 to each side, which leaves a gap of
  // 0.8 between mast and cloth.
  sailboat: (c1, c2, c3) =>
    path('M0 8V-17', { line: '#6a4a2a', w: 1.2 }) +
    path('M.4-18.6L7-16.6L.4-14.6Z', '#ff5d6c') +
    path('M1.4-13.4C7.6-8 11.6-1.6 13 6H1.4Z', { fill: c2, line: '#d8d8d8', w: 0.5, round: true }) +
    path('M-1.4-10.6C-5.6-6-8.4-.6-10 6H-1.4Z', c3) +
    path('M-16 8.4H16L10.6 16H-10Z', { fill: c1, line: LINE, w: 0.7, round: true }),
  // Top and foot join into one closed outline without the crack.
  egg: (c1, c2, c3) =>
    path(`${SHELL_TOP}${SHELL_FOOT}Z`, { fill: c1, line: c2, w: 0.8 }) +
    topSpots(c3) +
    footSpots(c3) +
    stroke('M-9.4-3.4C-8.6-7.8-6.8-11.2-4.2-13', '#fff', 1.4, { op: 0.6 }),
  // The crack takes over at 14 3, zigzags to the left and ends at -14 3, the starting point,
  // before Z closes the shape.
  eggTop: (c1, c2, c3) =>
    path(`${SHELL_TOP}${CRACK}Z`, { fill: c1, line: c2, w: 0.8, round: true }) + topSpots(c3),
  // The crack already runs from right to left, so the foot has to be followed back from left to
  // right. SHELL_FOOT goes the other way and cannot be appended; its curve is written out here in
  // reverse, and a change to one must be made in both.
  eggBot: (c1, c2, c3) =>
    path(`M14 3${CRACK}C-14 12-8 18 0 18S14 12 14 3Z`, { fill: c1, line: c2, w: 0.8, round: true }) +
    footSpots(c3),
  // The crown is painted over the brim, so that the brim seems to run around behind it. The hat
  // band bends like the lower edge of the crown, and the oval in c2 closes the top.
  topHat: (c1, c2, c3) =>
    oval(0, 11, 17, 4.6, c1) +
    path('M-10-13H10L9.4 10.6C5 12.8-5 12.8-9.4 10.6Z', c1) +
    path('M-9.7 4.4C-5 6.6 5 6.6 9.7 4.4L9.5 9.2C5 11.4-5 11.4-9.5 9.2Z', c3) +
    oval(0, -13, 10, 3, c2),
  // The grip is a second stroke of the same width from the same starting point, which simply
  // recolours the lower end of the stick.
  wand: (c1, c2, c3) =>
    stroke('M-12 14L6.4-5.6', c1, 2.8) +
    stroke('M-12 14L-8.6 10.4', c3, 2.8) +
    at(
      8.4,
      -8.4,
      { sx: 0.85 },
      path('M0-12C1-3.6 3.6-1 12 0C3.6 1 1 3.6 0 12C-1 3.6-3.6 1-12 0C-3.6-1-1-3.6 0-12Z', c2),
    ),
  // All three leaves start at 0 -6. The root begins higher, at y -7.4, and being painted later it
  // hides the point where they meet.
  carrot: (c1, c2) =>
    stroke('M0-6C-.6-10-3.6-13.6-7-15.4M0-6V-17.4M0-6C.6-10 3.6-13.6 7-15.4', c2, 2.4) +
    path('M0-7.4C4.4-8.4 8-6 7.2-1.4C6 5.6 3.4 12.6 0 18.6C-3.4 12.6-6 5.6-7.2-1.4C-8-6-4.4-8.4 0-7.4Z', c1) +
    stroke('M-6-1.4H-2.6M5 3H2M-3.6 7.4H-1', '#c2570a', 1),
  // The joints are 10 apart and 8.8 wide on a stem of 8, so they stand out by 0.4 on each side.
  bamboo: (c1, c2) =>
    box(-4, -19, 8, 38, c1, 1) +
    box(-2.4, -18, 1.8, 36, { fill: '#fff', op: 0.35 }, 0.9) +
    stroke('M-4.4-9.4H4.4M-4.4 .6H4.4M-4.4 10.6H4.4', c2, 1.5) +
    path('M4 .4C7-6.6 12.4-8.4 18-7.4C16-2 10.6 2 4 .4Z', c2),
  // y grows downwards, so the top is 10 minus the height and all bars stand on y 10: the one of 22
  // runs from -12 to 10. With steps of 7.3 and a width of 5, the row spans -13.4 to 13.5 and is
  // nearly centred.
  eqBars: (c1) =>
    [12, 22, 16, 24].map((height, i) => box(-13.4 + 7.3 * i, 10 - height, 5, height, c1, 1.4)).join(''),
  // The vein begins at -16 16, outside the leaf, and so serves as its stalk too.
  leafy: (c1, c2) =>
    path('M-12 12C-15-1-6-13.6 13-13C13.6 6 1 15-12 12Z', { fill: c1, line: c2, w: 0.7, round: true }) +
    stroke('M-16 16C-9 8-1 0 8.4-8.4', c2, 1.1),
  // The lower tier comes before the upper one, whose edge then overlaps it. The trunk starts at
  // 12, one unit inside the lower tier, but is painted first and stays hidden there. The c2 strip
  // follows the bottom edge of the upper tier.
  pine: (c1, c2) =>
    box(-2, 12, 4, 7, '#6a4a2a') +
    poly([[0, -6], [-12, 13], [12, 13]], c1) + // prettier-ignore
    poly([[0, -18], [-11, 7], [11, 7]], c1) + // prettier-ignore
    poly([[-3.8, 3.4], [4.8, 3.4], [7, 7], [-6, 7]], c2), // prettier-ignore
  warp: (c1, c2, c3) =>
    disc(0, 0, 18, { line: c1, w: 2.6, dash: '7 4' }) +
    disc(0, 0, 14, { line: c2, w: 2.4, dash: '5 4' }) +
    disc(0, 0, 10, { line: c3, w: 2.2, dash: '4 3' }) +
    disc(0, 0, 6, { line: c1, w: 2, dash: '3 3' }) +
    disc(0, 0, 2.4, '#fff'),
  // A side view facing left, hence one ear and one eye. The tail comes first and starts behind the
  // body, and the ear is drawn after the head so that it lies on top.
  mouse: (c1, c2) =>
    stroke('M12 9C18.6 9.6 18.6 2.4 15.4 1.6C12.6 1 12.8-3.4 16.8-4.4', c2, 1.2) +
    oval(3.6, 6.6, 10.4, 7.2, { fill: c1, line: c2, w: 0.7 }) +
    oval(-8, 3.4, 8, 6, { fill: c1, line: c2, w: 0.7 }, -8) +
    disc(-4, -4.4, 5, { fill: c1, line: c2, w: 0.7 }) +
    disc(-4, -4.2, 3.1, '#ffb3c4') +
    disc(-10, 1.8, 1.3, LINE) +
    disc(-16, 4.6, 1.5, '#ff8aa6') +
    stroke('M-3.6 13.8H-6.4M7.4 13.8H4.6', c2, 1.4),
  // The long hand points straight up. The short one goes to 5.9 3.4, 30 degrees below the
  // horizontal, so the clock shows four. The cap in c3 comes last and covers the point where the
  // hands meet.
  clock: (c1, c2, c3) =>
    disc(0, 0, 16, { fill: '#fff', line: c2, w: 2.2 }) +
    disc(0, 0, 13.1, { line: c1, w: 1.8, dash: '1 5.1' }) +
    stroke('M0 0V-10', LINE, 1.8) +
    stroke('M0 0L5.9 3.4', LINE, 2.2) +
    disc(0, 0, 1.6, c3),
  // The seam at y 5 lies 3 below the centre of the disc. There a circle of radius 14 is about
  // 13.67 wide to each side, which is why the line runs from -13.6 to 13.6; moving it needs a new
  // length.
  bellBig: (c1, c2, c3) =>
    path('M-3.4-11.6A3.4 3.6 0 0 1 3.4-11.6', { line: c2, w: 1.8 }) +
    disc(0, 2, 14, { fill: c1, line: c2, w: 1 }) +
    path('M-13.6 5H13.6', { line: c2, w: 1.6 }) +
    stroke('M0 5V10', c2, 1.6) +
    disc(0, 10.4, 2.2, c2) +
    stroke('M-9.4-2.4C-8.4-5.4-6.4-7.4-3.8-8.4', c3, 1.8, { op: 0.85 }),
  // The pole comes first and the canopy hides its upper part. The hem is made of four arcs 9 wide;
  // with control points at -4.8 each rises to -2.4 halfway. The ribs end at -9, 0 and 9, where the
  // arcs meet.
  umbrella: (c1, c2, c3) =>
    stroke('M0-14V11.2A2.8 2.8 0 0 0 5.6 11.2', c3, 1.6) +
    path('M-18 0C-18-10.6-9.6-17 0-17S18-10.6 18 0Q13.5-4.8 9 0Q4.5-4.8 0 0Q-4.5-4.8-9 0Q-13.5-4.8-18 0Z', {
      fill: c1,
      line: c2,
      w: 0.8,
      round: true,
    }) + // prettier-ignore
    stroke('M0-16.6V-.4M-1.4-16.6C-6-12.6-8.4-6.6-9-.4M1.4-16.6C6-12.6 8.4-6.6 9-.4', c2, 0.7, { op: 0.6 }),
} satisfies Record<string, SpritePainter>;
