import { crayon } from '../scenery';

/** An area coloured as children do it: crayon strokes from left to right, one row under the other. */
export function hatch(
  color: string,
  width: number,
  [left, right]: readonly [number, number],
  [top, bottom]: readonly [number, number],
  seed: number,
): string {
  let rows = '';
  // Added up row by row: the drift of the sum decides some rows' seeds.
  for (let y = top; y <= bottom; y += 0.8 * width) {
    rows += crayon(left, y, right, y + 2, color, width, seed + y, 2);
  }
  return rows;
}
