/*
 * Turns a sprite name and up to three colours into a picture, and keeps the result so that the
 * same arguments get the same string without painting again. The drawing sets are joined into one
 * table, whose keys are the names that art accepts. popIn adds the rows for a sprite that appears
 * and stays.
 */
import { T } from '../cartoons';
import { INK } from '../kit';
import { S } from '../motifs';
import { box, disc, path, poly, spriteDoc, type SpritePainter, stroke } from '../svg';
import type { NoteKeyframe } from './types';

const CORE = '#fffaf2';
const ARCHES = [INK.red, INK.orange, INK.sun, INK.green, INK.blue, INK.purple];

const EXTRAS = {
  streak: (c1) => stroke('M-19 0H10', c1, 3.4, { op: 0.75 }) + stroke('M-19 0H10', CORE, 1.2, { op: 0.8 }),
  rainbow: () =>
    ARCHES.map((ink, i) => {
      // The radii go from 18 down to 7 in steps of 2.2 while the lines are 2.4 wide, so the bands
      // overlap slightly and leave no gaps.
      const r = 18 - 2.2 * i;
      return path(`M${-r} 10A${r} ${r} 0 0 1 ${r} 10`, { line: ink, w: 2.4 });
    }).join(''),
  puff: (c1) => disc(0, 0, 6, c1),
  beam: (c1) => poly([[-5, -19], [5, -19], [15, 19], [-15, 19]], { fill: c1, op: 0.4 }), // prettier-ignore
  confetti: (c1) => box(-3.5, -1.6, 7, 3.2, c1, 0.8),
  sprinkle: (c1) => box(-3, -1, 6, 2, c1, 1),
  bang: (c1) => poly([[-1.8, -11], [1.8, -11], [1, 4], [-1, 4]], c1) + disc(0, 9, 2, c1), // prettier-ignore
  flame: (c1, _, c3) =>
    path('M0 13C-6 13-9.6 9.4-9.6 4.6C-9.6-1.6-2.8-5-2-14C3.4-10.6 4.6-6 4.8-3.2C5.8-4 6.4-5 6.6-6.4C8.8-3.2 9.6.8 9.6 4.4C9.6 9.4 6 13 0 13Z', c1) + // prettier-ignore
    path('M0 13C-3.4 13-5.2 10.8-5.2 8C-5.2 4-1 2.4 0-3C3.2.2 5.2 4.4 5.2 8C5.2 10.8 3.4 13 0 13Z', c3),
} satisfies Record<string, SpritePainter>;

/** What note scenes draw their figures with. */
export const NOTE_SPRITES = { ...S, ...EXTRAS, ...T };

/**
 * Where the joined sets share a name, the later one wins: T over EXTRAS, EXTRAS over S.
 */
export type SpriteKey = keyof typeof NOTE_SPRITES;

const drawn = new Map<string, string>();

/** The picture of a sprite; colours not given are the first. */
export function art(key: SpriteKey, c1: string, c2?: string, c3?: string): string {
  const name = [key, c1, c2 ?? '-', c3 ?? '-'].join('|');
  let picture = drawn.get(name);
  if (!picture) {
    const paint: SpritePainter = NOTE_SPRITES[key];
    picture = spriteDoc(paint(c1, c2 ?? c1, c3 ?? c1));
    drawn.set(name, picture);
  }
  return picture;
}

/** Hidden until `t`, then in with an overshoot. */
export function popIn(x: number, y: number, t: number, scale = 1, rotation = 0, d = 0.12): NoteKeyframe[] {
  // Rest comes at t + 1.4 * d, not t + d: with d = 0.12 the peak is 0.066 after t and rest 0.168
  // after it. A caller that adds an exit must cut the last row.
  return [
    [0, x, y, 0, rotation, 0],
    [t, x, y, 0, rotation, 0],
    [t + 0.55 * d, x, y, 1.28 * scale, rotation, 1],
    [t + d, x, y, 0.92 * scale, rotation, 1],
    [t + 1.4 * d, x, y, scale, rotation, 1],
    [1, x, y, scale, rotation, 1],
  ];
}
