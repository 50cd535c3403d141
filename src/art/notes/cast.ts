import { art, type SpriteKey } from './kit';
import { hops, type Place, sprite } from './motion';
import type { NoteIdle, NoteKeyframe, NoteSprite } from './types';

export const PIP = ['#ffb38a', '#4a2f5e', '#8dffd6'] as const;
export const JUNO = ['#1fa3a3', '#6a3f7a', '#c98a5e'] as const;
export const BISCUIT = ['#f3dfc0', '#9a5f38'] as const;
export const TAVI = ['#3f4f8f', '#e0608a', '#8fe0c0'] as const;

/** In from an edge by `t`, then some hops on the spot. */
export function enter(from: number, [x, y]: Place, t: number, count = 0, height = 16): NoteKeyframe[] {
  const arrive: NoteKeyframe[] = [[0, from, y], [t, x, y, 1, from < x ? 5 : -5], [t + 0.05, x, y]]; // prettier-ignore
  return count
    ? [...arrive, ...hops(x, y, height, t + 0.06, 0.09, count), [1, x, y]]
    : [...arrive, [1, x, y]];
}

/** A thing that is thrown up out of a place and stays where it arrives. */
export function tossed(
  key: SpriteKey,
  colors: readonly [string, string?, string?],
  size: number,
  from: Place,
  to: Place,
  t: number,
  idle?: NoteIdle,
): NoteSprite {
  const [x, y] = to;
  return sprite(art(key, ...colors), size, [[0, ...from, 0.2, 0, 0], [t, ...from, 0.2, 0, 0], [t + 0.03, ...from, 0.5, -40, 1], [t + 0.14, (from[0] + x) / 2, Math.min(from[1], y) - 24, 1, -20, 1], [t + 0.24, x, y, 1, 0, 1], [1, x, y]], idle); // prettier-ignore
}
