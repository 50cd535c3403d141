import type { KeptPiece } from '#/contract/overlays';

/** The place in the video of a position on the kept pieces, which lie end to end at their speeds. */
export function toTime(pieces: readonly KeptPiece[] | null, position: number): number {
  if (!pieces?.length) return position;
  let before = 0;
  for (const [start, end, , factor] of pieces) {
    const speed = factor > 0 ? factor : 1;
    const length = (end - start) / speed;
    if (position <= before + length) return start + Math.max(0, position - before) * speed;
    before += length;
  }
  return Math.max(0, pieces.at(-1)![1] - 0.05);
}

/** The other way round. A part that was cut away counts as the end of what lies before it. */
export function toPosition(pieces: readonly KeptPiece[] | null, time: number): number {
  if (!pieces?.length) return time;
  let before = 0;
  for (const [start, end, , factor] of pieces) {
    const speed = factor > 0 ? factor : 1;
    if (time < start) return before;
    if (time <= end) return before + (time - start) / speed;
    before += (end - start) / speed;
  }
  return before;
}
