/** Faster than this (dp per millisecond) a drag is a fling. */
const FLING = 0.9;
/** Moves before this say nothing about the speed any more: a finger that rested has none. */
const RECENT_MS = 80;

export type DragEnd = 'closed' | 'partial' | 'full';

/** Where a sheet goes that was let go at `height` with `speed` (positive downward). */
export function endOfDrag(speed: number, height: number, partial: number): DragEnd {
  const share = height / partial;
  if (speed > FLING || share < 0.55) return 'closed';
  if (speed < -FLING || share > 1.15) return 'full';
  return 'partial';
}

export interface DragMoment {
  y: number;
  at: number;
}

/** The speed at which a finger let go: over its last moves, so that a single uneven one doesn't count as a fling. */
export function dragSpeed(trail: DragMoment[], releasedAt: number): number {
  const recent = trail.filter(({ at }) => releasedAt - at <= RECENT_MS);
  const [first] = recent;
  const last = recent.at(-1);
  return first && last && last.at > first.at ? (last.y - first.y) / (last.at - first.at) : 0;
}
