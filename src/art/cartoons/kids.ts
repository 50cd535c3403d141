/*
 * Draws children and the things around them as SVG strings. The front and back views of a child
 * are put together from the same helpers for legs, jumper and curls, so a change in one of these
 * reaches both views. The ice cream is likewise a cone followed by scoops, each of which can also
 * be drawn alone. As later markup covers earlier markup, the helpers rely on being called in the
 * order from back to front.
 */
import { starPath } from '../kit';
import { at, box, disc, oval, pair, path, type SpritePainter, stroke } from '../svg';
import { dotEyes, LINE } from './face';

/**
 * Used for the freckles as well as the curls, the fringe and the back of the head.
 */
const HAIR = '#6b3a2a';
/** A cloud of curls around the top of the head. */
const CURLS = [[-10, -1], [-9.4, -6], [-5.4, -9.6], [0, -11], [5.4, -9.6], [9.4, -6], [10, -1]] as const; // prettier-ignore

function curls(): string {
  // Seven equal circles that overlap each other; whatever is painted next in the middle hides
  // their inner parts and leaves a bumpy edge.
  return CURLS.map(([x, y]) => disc(x, y, 3.9, HAIR)).join('');
}

/** Around the middle of the face, 13 to each side. */
function head(skin: string): string {
  // Curls must come first, because the skin disc cuts the face out of them. The fringe then goes
  // over the forehead, and eyes, freckles and mouth follow on top.
  return (
    curls() +
    disc(0, 0, 9.4, skin) +
    path('M-8.8-3C-6-7.4 6-7.4 8.8-3C7-10 -7-10-8.8-3Z', HAIR) +
    dotEyes(3.6, 0.4, 1.3) +
    [-5.4, -4, 4, 5.4].map((x) => disc(x, 3, 0.4, HAIR)).join('') +
    stroke('M-2.6 3.8C-1.4 6 1.4 6 2.6 3.8', LINE, 1)
  );
}

function legs(skin: string, boots: string): string {
  // Boxes start at their left edge, so half the width is taken off after mirroring: the legs run
  // from 1.9 to 4.9 and from -4.9 to -1.9. The boots begin at 15.8, above the leg ends at 17,
  // which closes the joint.
  return pair((s) => box(s * 3.4 - 1.5, 12, 3, 5, skin) + box(s * 3.8 - 2.6, 15.8, 5.2, 4, boots, 1.6));
}

/** A striped jumper with its sleeves; the hands come last. */
function jumper(color: string, skin: string, reach: number, drop: number): string {
  // The sleeve on each side ends at reach and drop, and the hand sits 1.6 further out and 0.8
  // lower. With 10.4 and 7 the hands are at 12 to either side and y 7.8. They cover the sleeve
  // ends.
  return (
    path('M-5 0H5L7 10.4H-7Z', color) +
    path('M-5.7 3.6H5.7M-6.4 7H6.4', { line: '#fff', w: 1.2 }) +
    pair(
      (s) =>
        stroke(`M${s * 5} 2.6L${s * reach} ${drop}`, color, 3.8) +
        disc(s * (reach + 1.6), drop + 0.8, 1.9, skin),
    )
  );
}

/**
 * Takes no colours; its rim lies at y 2.6, where the lower scoop can overlap it.
 */
const cone = () =>
  path('M-7.6 2.6H7.6L0 19.4Z', { fill: '#e8b25a', line: '#a8742a', w: 0.7, round: true }) +
  path('M-4.6 2.8L3.2 12.4M.6 2.8L5.4 7.6M4.6 2.8L-3.2 12.4M-.6 2.8L-5.4 7.6', {
    line: '#a8742a',
    w: 0.7,
    op: 0.6,
  });

/**
 * The lower scoop reaches down to y 6, past the rim of the cone. c2 is only the outline here, c3
 * the upper scoop.
 */
const scoops: SpritePainter = (c1, c2, c3) =>
  disc(0, -2, 8, { fill: c1, line: c2, w: 0.6 }) +
  disc(0, -10, 6.4, { fill: c3, line: c2, w: 0.6 }) +
  disc(0, -17, 2.1, '#e8362e') +
  stroke('M-4-11.4C-3.6-13-2.6-14-1.2-14.4', '#fff', 1.1, { op: 0.7 });

export const kids = {
  // c1 is the jumper, c2 the trousers and boots, c3 the skin. The trousers hide the leg tops at y
  // 12, the jumper hides their waistband, and the head comes last, over the collar.
  kid: (c1, c2, c3) =>
    legs(c3, c2) +
    box(-7, 9.6, 14, 4.4, c2, 1.4) +
    jumper(c1, c3, 10.4, 7) +
    at(0, -7.2, { sx: 0.85 }, head(c3)),
  // Keeps the colour roles of the front view. The larger reach and smaller drop lift the arms,
  // with the hands at y 4.4. The head is curls plus one hair disc of 9.8, a little wider than the
  // face, so no skin shows.
  kidBack: (c1, c2, c3) =>
    legs(c3, c2) +
    box(-7, 9.6, 14, 4.4, c2, 1.4) +
    jumper(c1, c3, 12, 3.6) +
    box(-4.6, 1.4, 9.2, 9, { fill: c2, line: '#fff', w: 0.6 }, 2.6) +
    at(0, -7.2, { sx: 0.85 }, curls() + disc(0, 0, 9.8, HAIR)),
  // The first two colours are ignored but hold their places, so that skin stays the third colour
  // as in the full figure.
  kidHead: (_, __, c3) => at(0, 2, { sx: 1.3 }, head(c3)),
  // The sticks take height and colour from lists by index; the exclamation marks tell the compiler
  // that the index is in range. They end at -3, -6.4 and -2, all below the box top at -8, so the
  // box painted afterwards hides their lower ends. All lists have to keep the same length.
  snackBox: (c1, c2, c3) =>
    [-4.6, 0, 4.6]
      .map((x, i) => box(x - 1.5, [-15, -18.4, -14][i]!, 3, 12, ['#7a4a2a', '#8a5632', '#7a4a2a'][i]!, 1.5))
      .join('') +
    box(-8, -8, 16, 22, { fill: c1, line: c2, w: 0.8 }, 1.2) +
    box(-8, -1.6, 16, 9.2, { fill: c3, line: c2, w: 0.5 }) +
    at(0, 3.2, { sx: 0.8 }, path(starPath(5, 5, 2.2), { fill: c1, line: c1, w: 0.6, round: true })),
  // The dog faces left, with its face centred on x -6, so the eyes at -9 and -3 are placed singly.
  // The legs use 1 + s * 7 as left edge and are 4 wide, which centres them on 3, the middle of the
  // trunk.
  pup: (c1, c2) =>
    stroke('M12 4C16 2 18-2 16.4-6', c2, 3) +
    box(-8, -2, 22, 13, c1, 6) +
    oval(7, 1.4, 5, 3.4, c2) +
    pair((s) => box(1 + s * 7, 6, 4, 11, c1, 2)) +
    oval(-6, -7, 9.4, 8.4, c1) +
    path('M-12-12.4C-18-15.4-19-5.4-15-2.4C-12-4.4-11-8.4-12-12.4Z', c2) +
    path('M0-12.4C3-19.4 8-16.4 6-9.4C4-8.4 1-9.4 0-12.4Z', c2) +
    disc(-9, -8.4, 1.2, LINE) +
    disc(-3, -8.4, 1.2, LINE) +
    oval(-6, -4.8, 2, 1.4, LINE) +
    stroke('M-8-2.4C-7-1.2-5-1.2-4-2.4', LINE, 0.8),
  ball: (c1, c2) =>
    disc(0, 0, 9, { fill: c1, line: c2, w: 0.8 }) +
    path('M-6.4-6C-2.4-2.6-2.4 2.6-6.4 6M6.4-6C2.4-2.6 2.4 2.6 6.4 6', { line: '#fff', w: 1.6 }) +
    stroke('M-3-6.6C-1.4-7.4.6-7.4 2.2-6.8', '#fff', 1.2, { op: 0.7 }),
  // Drawn lying flat, which keeps its numbers simple, and then turned as one group. The body box
  // covers the base of the cone-shaped tip.
  crayon: (c1, c2, c3) =>
    at(
      0,
      0,
      { turn: -40 },
      path('M7-3.2L14 0L7 3.2Z', { fill: c1, line: c2, w: 0.7, round: true }) +
        path('M11.4-1.2L14 0L11.4 1.2Z', c2) +
        box(-15, -3.4, 22, 6.8, { fill: c1, line: c2, w: 0.7 }, 0.8) +
        box(-12.6, -3.1, 3.4, 6.2, { fill: c3, op: 0.85 }),
    ),
  cone,
  scoops,
  // The cone goes first so that the scoops overlap its rim.
  iceCream: (c1, c2, c3) => cone() + scoops(c1, c2, c3),
  // The windows step by 8.2 with a width of 7, leaving 1.2 between them. The door is painted after
  // the stripe and the line, and so interrupts both. The wheels are not part of this drawing.
  bus: (c1, c2, c3) =>
    box(-19, -9, 38, 17, { fill: c1, line: c2, w: 0.8 }, 3.2) +
    [-16.2, -8, 0.2].map((x) => box(x, -6.4, 7, 6.8, { fill: '#bfeaff', line: c2, w: 0.6 }, 1)).join('') +
    box(-18.6, 4, 37.2, 1.9, c3) +
    path('M-19 2.4H19', { line: c2, w: 0.6 }) +
    box(9.2, -6.4, 6.4, 13, { fill: '#bfeaff', line: c2, w: 0.6 }, 1) +
    box(17, 3.4, 2, 2.8, { fill: '#fff6a8', line: c2, w: 0.4 }, 1),
  wheel: (c1, c2) =>
    disc(0, 0, 6.6, { fill: c1, line: c2, w: 0.8 }) +
    disc(0, 0, 3, '#cfd6df') +
    path('M-3 0H3M0-3V3', { line: c2, w: 0.7 }),
  cape: (c1, c2) =>
    path('M-1-16C2.4-17 6-15.6 7.4-12.6C7 -3 4.6 6 1 15C-1.4 12-3.6 15.8-6.4 12.8C-8.8 15.4-11.6 11.6-17 12.4C-12 4-8.6-6-1-16Z', { fill: c1, line: c2, w: 0.8, round: true }), // prettier-ignore
  sofa: (c1, c2, c3) =>
    box(-18, -10, 36, 20, { fill: c1, line: c2, w: 0.8 }, 4.4) +
    box(-12.6, 0.4, 12.4, 6.6, { fill: c3, line: c2, w: 0.6 }, 2) +
    box(0.2, 0.4, 12.4, 6.6, { fill: c3, line: c2, w: 0.6 }, 2) +
    pair((s) => box(s * 16 - 3.4, -3, 6.8, 13, { fill: c1, line: c2, w: 0.8 }, 3)),
  puddle: (c1) =>
    oval(0, 0, 17, 5, { fill: c1, op: 0.9 }) +
    stroke('M-10-1.4C-7.4-3-3-3.4 0-3.2', '#fff', 1.1, { op: 0.8 }),
} satisfies Record<string, SpritePainter>;
