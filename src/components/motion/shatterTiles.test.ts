import { expect, test } from 'vitest';
import { cutTiles } from './shatterTiles';

test.each([
  [360, 200, 3],
  [360, 500, 8],
  [100, 20, 3],
])('a card of %i by %i breaks into %i rows of six', (w, h, rows) => {
  const tiles = cutTiles({ x: 0, y: 300, w, h }, 800);
  expect(tiles).toHaveLength(rows * 6);
  expect(tiles.at(-1)).toMatchObject({ row: rows - 1, column: 5, corner: 'BottomRight' });
  expect(tiles.filter((tile) => tile.corner)).toHaveLength(4);
  // From wherever on the card, below the bottom of the window.
  for (const tile of tiles) expect(300 + tile.fall).toBeGreaterThan(800);
});
