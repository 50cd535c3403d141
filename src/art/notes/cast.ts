import { art } from './kit';
import { sprite } from './motion';
import type { NoteIdle, NoteKeyframe, NoteSprite } from './types';

/** The robot cat, the child, its dog and the young ninja, in the colours they wear everywhere. */
export const PIP = ['#ffb38a', '#4a2f5e', '#8dffd6'] as const;
export const JUNO = ['#1fa3a3', '#6a3f7a', '#c98a5e'] as const;
export const BISCUIT = ['#f3dfc0', '#9a5f38'] as const;
export const TAVI = ['#3f4f8f', '#e0608a', '#8fe0c0'] as const;

/** Up from below the card by `t`, a little too far and back. */
export function riseUp(x: number, y: number, t = 0.14): NoteKeyframe[] {
  return [
    [0, x, 190, 0, 0, 0],
    [t - 0.1, x, 190, 0.1],
    [t, x, y - 6, 1.15],
    [t + 0.06, x, y + 2, 0.94],
    [t + 0.1, x, y],
  ];
}

/** Pip on a way through the air, laughing, a propeller on its head. */
export function flight(way: readonly NoteKeyframe[], size: number, idle: NoteIdle): NoteSprite[] {
  const above = way.map(([t, x, y, ...pose]): NoteKeyframe => [t, x, y - 0.795 * size, ...pose]);
  const across = way.map(([t, x, y, scale = 1]): NoteKeyframe => [t, x, y - 1.215 * size, scale, 90]);
  return [
    sprite(art('copter', '#e8362e', '#555555', '#ffd33d'), size, above, idle),
    sprite(art('blade', '#ffd33d', '#a8860a'), size, across, { ...idle, squash: 0.7, rate: 10 }),
    sprite(art('pipO', ...PIP), size, way, idle),
  ];
}
