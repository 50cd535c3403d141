import type { ScreenRect } from '../measure';

/** A piece of a broken card: its place on the card, and how it flies. */
export interface Tile {
  row: number;
  column: number;
  x: number;
  y: number;
  w: number;
  h: number;
  /** Sideways drift. */
  dx: number;
  /** How high it jumps, and how deep it falls. */
  up: number;
  fall: number;
  /** In degrees. */
  spin: number;
  /** The part of the run before it moves. */
  delay: number;
  corner: 'TopLeft' | 'TopRight' | 'BottomLeft' | 'BottomRight' | null;
}

const COLUMNS = 6;

export function cutTiles(card: ScreenRect, windowHeight: number, random = Math.random): Tile[] {
  const w = card.w / COLUMNS;
  const rows = Math.max(3, Math.round(card.h / w));
  const h = card.h / rows;
  return Array.from({ length: rows * COLUMNS }, (_, index) => {
    const row = Math.floor(index / COLUMNS);
    const column = index % COLUMNS;
    return {
      row,
      column,
      x: column * w,
      y: row * h,
      w,
      h,
      dx: ((column + 0.5) / COLUMNS - 0.5) * 140 + (random() - 0.5) * 60,
      up: 18 + random() * 42,
      // Below the bottom of the window, wherever on the card it came from.
      fall: windowHeight - card.y + 80 + random() * 120,
      spin: (random() - 0.5) * 420,
      delay: random() * 0.12 + (1 - row / rows) * 0.06,
      corner: cornerAt(row, column, rows),
    };
  });
}

function cornerAt(row: number, column: number, rows: number): Tile['corner'] {
  const side = column === 0 ? 'Left' : column === COLUMNS - 1 ? 'Right' : null;
  if (!side) return null;
  if (row === 0) return `Top${side}`;
  return row === rows - 1 ? `Bottom${side}` : null;
}
