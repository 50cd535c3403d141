/*
 * Makes the rows that move sprites and bundles them with pictures into ready sprites. A row holds
 * time, x, y, scale, rotation, opacity and scaleY, the last four optional. The helpers give raw
 * rows, which scenes join freely, so they may run past 1, be out of order or share a moment.
 * normKf makes such rows regular, and poseAt counts on rows in that form.
 */
import { INK, rng } from '../kit';
import { art, popIn, type SpriteKey } from './kit';
import type { FullKeyframe, NoteIdle, NoteKeyframe, NoteSprite } from './types';

export type Place = readonly [x: number, y: number];

/** Rows for the animation: in order, from 0 to at least 1, no two at one time, every column filled. */
export function normKf(rows: readonly NoteKeyframe[]): FullKeyframe[] {
  // Sorts a copy, so the caller's rows stay as they were. Order is not a given: floatUp with t1 =
  // 1.02 yields a row at 1.02 followed by one at 1. Rows at the same time keep their given order.
  const sorted = [...rows].sort((a, b) => a[0] - b[0]);
  // At least one row is required from here on.
  const first = sorted[0]!;
  const last = sorted[sorted.length - 1]!;
  // The first pose also holds from 0 until its own time, as the last one holds until 1.
  if (first[0] > 0) sorted.unshift(at(0, first));
  if (last[0] < 1) sorted.push(at(1, last));
  let before = -Infinity;
  return sorted.map(([given, x, y, scale = 1, rotation = 0, opacity = 1, scaleY = 1]) => {
    // A row that is not later than the one before it moves to 0.0005 after that one: three rows at
    // 0.5 become 0.5, 0.5005 and 0.501. So arcs that meet at one moment can be joined as they are,
    // and poseAt does not divide by zero.
    const t = given > before ? given : before + 0.0005;
    before = t;
    return [t, x, y, scale, rotation, opacity, scaleY];
  });
}

/** What a play shows of the rows: those from 0 to 1, and where the sprite then is. */
export function playedKf(rows: readonly NoteKeyframe[]): FullKeyframe[] {
  const all = normKf(rows);
  // normKf guarantees a row at 1 or later, so the search finds one. That row and those after it
  // give way to a single pose at exactly 1.
  const end = all.findIndex(([t]) => t >= 1);
  return [...all.slice(0, end), poseAt(all, 1)];
}

/** Where regular rows have a sprite at a moment of the play. */
export function poseAt(rows: readonly FullKeyframe[], t: number): FullKeyframe {
  const next = rows.findIndex((row) => row[0] >= t);
  const to = rows[next] ?? rows[rows.length - 1]!;
  // Before the first row and after the last one there is no neighbour, so from is to and that
  // row's pose is used as it stands.
  const from = rows[next - 1] ?? to;
  // With rows at 0.8 and 1.2 and t = 1 this is 0.2 / 0.4 = 0.5, halfway between the two poses.
  const part = to === from ? 1 : (t - from[0]) / (to[0] - from[0]);
  const [, ...pose] = to.map((value, column) =>
    part === 1 ? value : from[column]! + part * (value - from[column]!),
  );
  return [t, ...pose] as unknown as FullKeyframe;
}

function at(t: number, [, ...rest]: NoteKeyframe): NoteKeyframe {
  return [t, ...rest];
}

export function sprite(xml: string, size: number, kf: readonly NoteKeyframe[], idle?: NoteIdle): NoteSprite {
  // Without idle the key is left out altogether, not set to undefined.
  return idle ? { xml, size, kf, idle } : { xml, size, kf };
}

export function still(x: number, y: number): NoteKeyframe[] {
  // Two equal rows, so any movement has to come from the sprite's idle.
  return [[0, x, y], [1, x, y]]; // prettier-ignore
}

/** From above the card, with two bounces. */
export function dropIn(
  x: number,
  y: number,
  t0: number,
  t1: number,
  scale = 1,
  rotation = 0,
): NoteKeyframe[] {
  const d = t1 - t0;
  // The first touch comes at 55% of the time, followed by bounces of 18 and 6, with rest at t1.
  // From 0.1 to 0.36 that touch is at 0.1 + 0.55 * 0.26 = 0.243. The turn is halved at the first
  // bounce and gone by the second touch.
  return [
    [0, x, -40, scale, rotation, 0],
    [t0, x, -40, scale, rotation, 1],
    [t0 + 0.55 * d, x, y, scale, rotation, 1, 0.86],
    [t0 + 0.72 * d, x, y - 18, scale, rotation / 2, 1, 1.1],
    [t0 + 0.86 * d, x, y, scale, 0, 1, 0.92],
    [t0 + 0.94 * d, x, y - 6, scale, 0, 1],
    [t1, x, y, scale, 0, 1],
    [1, x, y, scale, 0, 1],
  ];
}

/** Up from `y0` to `y1`, weaving, seen only on the way. */
export function floatUp(
  x: number,
  y0: number,
  y1: number,
  t0: number,
  t1: number,
  scale = 1,
  swing = 10,
): NoteKeyframe[] {
  const d = t1 - t0;
  // The height follows time evenly while x swings: from 128 to 18 it passes 111.5, 73 and 40 at
  // 15%, 50% and 80% of the way.
  return [
    [0, x, y0, scale, 0, 0],
    [t0, x, y0, scale, 0, 0],
    [t0 + 0.15 * d, x + swing / 2, y0 - 0.15 * (y0 - y1), scale, -8, 1],
    [t0 + 0.5 * d, x - swing, (y0 + y1) / 2, scale, 8, 1],
    [t0 + 0.8 * d, x + swing, y1 + 0.2 * (y0 - y1), scale, -6, 1],
    [t1, x, y1, scale, 0, 0],
    [1, x, y1, scale, 0, 0],
  ];
}

/** `count` hops of a height, each a `step` of the play long and `dx` further. */
export function hops(
  x: number,
  y: number,
  height: number,
  t0: number,
  step: number,
  count: number,
  scale = 1,
  rotation = 0,
  dx = 0,
): NoteKeyframe[] {
  const rows: NoteKeyframe[] = [];
  for (let i = 0; i < count; i++) {
    const t = t0 + i * step;
    const from = x + i * dx;
    // A hop has no landing row of its own; the squashed first row of the next hop serves as one.
    rows.push(
      [t, from, y, scale, rotation, 1, 0.86],
      [t + 0.22 * step, from + 0.22 * dx, y - 0.55 * height, scale, rotation, 1, 1.12],
      [t + 0.5 * step, from + 0.5 * dx, y - height, scale, rotation, 1, 1.02],
      [t + 0.8 * step, from + 0.8 * dx, y - 0.35 * height, scale, rotation, 1, 1.08],
    );
  }
  // The last hop has no successor, so its landing is added here, with 0.02 more to rise from the
  // squash. Rows that follow should start after that.
  const landed = t0 + count * step;
  return [
    ...rows,
    [landed, x + count * dx, y, scale, rotation, 1, 0.86],
    [landed + 0.02, x + count * dx, y, scale, rotation, 1, 1],
  ];
}

/** A throw that rises `lift` above the straight way at its middle. */
export function arc(
  t: readonly [from: number, to: number],
  [x0, y0]: Place,
  [x1, y1]: Place,
  lift: number,
  steps: number,
  {
    turn: [r0, r1] = [0, 0],
    scale = 1,
    opacity = 1,
  }: { turn?: Place; scale?: number; opacity?: number } = {},
): NoteKeyframe[] {
  return Array.from({ length: steps + 1 }, (_, j) => {
    const u = j / steps;
    // The last term is 0 at both ends and equals lift at u = 0.5. With 5 steps no row falls on the
    // middle, and the highest offsets, at u = 0.4 and 0.6, are 0.96 of lift. steps must be at
    // least 1.
    const y = y0 + (y1 - y0) * u - 4 * lift * u * (1 - u);
    return [t[0] + (t[1] - t[0]) * u, x0 + (x1 - x0) * u, y, scale, r0 + (r1 - r0) * u, opacity];
  });
}

/** Rocks in place by `angle` to each side. */
export function shake(
  [t0, t1]: readonly [from: number, to: number],
  [x, y]: Place,
  angle: number,
  steps: number,
  scale = 1,
): NoteKeyframe[] {
  return Array.from({ length: steps + 1 }, (_, j) => {
    // Upright at both ends, so the rocking joins on to a resting pose. Eight steps from 0.5 to
    // 0.74 change sides every 0.03.
    const tilt = j === 0 || j === steps ? 0 : j % 2 ? angle : -angle;
    return [t0 + ((t1 - t0) * j) / steps, x, y, scale, tilt, 1];
  });
}

export interface Burst {
  at: Place;
  t: number;
  count: number;
  key: SpriteKey;
  colors: readonly string[];
  accent?: string;
  radius: number;
  size: number;
  seed: number;
  /** The pieces stay where they landed. */
  hold?: boolean;
}

/** Pieces flung out of one place. */
export function burst({
  at: [x, y],
  t,
  count,
  key,
  colors,
  accent,
  radius,
  size,
  seed,
  hold,
}: Burst): NoteSprite[] {
  // Each piece takes three draws, for angle, distance and turn in that order, so a new draw in
  // between would change the whole spread.
  const next = rng(seed);
  return Array.from({ length: count }, (_, i) => {
    // The pieces share the circle evenly, 0.785 radians apart for 8 of them, and a draw then
    // shifts each one: 0 by -0.3, 0.5 not at all.
    const angle = (2 * Math.PI * i) / count - 0.3 + 0.6 * next();
    const distance = radius * (0.7 + (1.15 - 0.7) * next());
    const turn = -60 + 120 * next();
    const dx = distance * Math.cos(angle);
    const dy = distance * Math.sin(angle);
    const start: NoteKeyframe[] = [
      [0, x, y, 0.2, 0, 0],
      [t, x, y, 0.2, 0, 0],
      [t + 0.02, x, y, 0.6, 0, 1],
    ];
    const xml = art(key, colors[i % colors.length]!, accent);
    if (hold) {
      const landed: NoteKeyframe[] = [
        [t + 0.28, x + dx, y + dy, 1, turn, 1],
        [1, x + dx, y + dy, 1, turn, 1],
      ];
      return sprite(xml, size, [...start, ...landed], { pulse: 0.12, phase: i / count });
    }
    // The piece drifts on a little and sinks by 8 as it fades. The final row is back at the
    // landing place, which is not seen because the opacity is already 0.
    return sprite(xml, size, [
      ...start,
      [t + 0.26, x + dx, y + dy, 1, turn, 1],
      [t + 0.4, x + 1.08 * dx, y + 1.08 * dy + 8, 0.7, turn, 0],
      [1, x + dx, y + dy, 0.7, turn, 0],
    ]);
  });
}

/** A ring that grows and fades. */
export function ripple(
  x: number,
  y: number,
  t: number,
  color: string,
  size = 34,
  end = 3,
  length = 0.22,
): NoteSprite {
  // end is the final scale, not a time; length is the share of the play from t until the ring is
  // gone.
  return sprite(art('ring', color), size, [
    [0, x, y, 0.3, 0, 0],
    [t, x, y, 0.3, 0, 0],
    [t + 0.02, x, y, 0.4, 0, 0.95],
    [t + length, x, y, end, 0, 0],
    [1, x, y, end, 0, 0],
  ]);
}

/** A cloud of smoke that swells and fades. */
export function poof(x: number, y: number, t: number, scale = 1, size = 70): NoteSprite {
  return sprite(art('smoke', '#f6f6f6', '#9096a3'), size, [
    [0, x, y, 0.2, 0, 0],
    [t, x, y, 0.2, 0, 0],
    [t + 0.02, x, y, 0.5 * scale, 0, 1],
    [t + 0.1, x, y, 1.25 * scale, 0, 1],
    [t + 0.24, x, y - 6, 1.6 * scale, 0, 0],
    [1, x, y - 6, 1.6 * scale, 0, 0],
  ]);
}

export function heartUp(x: number, y: number, t: number, color: string = INK.red, size = 18): NoteSprite {
  return sprite(art('heart', color), size, floatUp(x, y, y - 56, t, t + 0.3, 1, 8));
}

export function spark(x: number, y: number, t: number, color: string = INK.sun, size = 16): NoteSprite {
  // The phase comes from x, so sparks in different places pulse out of step: x = 150 gives 3 / 7.
  // Places a multiple of 7 apart share a phase.
  return sprite(art('sparkle', color), size, popIn(x, y, t), { pulse: 0.3, phase: (x % 7) / 7 });
}

const HAND: Place = [80, 100];

/** A throwing star on its way from the thrower's hand to a place, and the streak behind it. */
export function throwStar(
  [x, y, t0, t1]: readonly [x: number, y: number, t0: number, t1: number],
  i: number,
) {
  const [hx, hy] = HAND;
  // The streak comes first in the list and stops 26 short of the target, 0.02 before the star
  // arrives, so t1 - t0 must be more than 0.02. The star makes three full turns in flight and 40
  // degrees more while it settles.
  return [
    sprite(art('streak', '#aab4c0'), 44, [
      [0, hx, hy, 1, 0, 0],
      [t0, hx, hy, 1, 0, 0],
      [t0 + 0.01, hx, hy, 1, 0, 0.8],
      ...arc([t0, t1 - 0.02], HAND, [x - 26, y], 4, 5, { opacity: 0.7 }),
      [t1, x - 26, y, 1, 0, 0],
      [1, x - 26, y, 1, 0, 0],
    ]),
    sprite(
      art('shuriken', '#cfd9e4', '#3a4352'),
      28,
      [
        [0, hx, hy, 0, 0, 0],
        [t0, hx, hy, 0.3, 0, 0],
        [t0 + 0.01, hx, hy, 1, 0, 1],
        ...arc([t0, t1], HAND, [x, y], 6, 6, { turn: [0, 1080] }),
        [t1 + 0.03, x, y, 1.15, 1100, 1],
        [t1 + 0.07, x, y, 1, 1120, 1],
        [1, x, y, 1, 1120, 1],
      ],
      { sway: 3, phase: i / 3 },
    ),
  ];
}
