import { expect, test } from 'vitest';
import { heightOfGrid } from './FaceGrid';

test.each([268, 308, 338, 358, 380, 398])('a grid %i wide cuts its last row of faces', (width) => {
  const face = width * 0.15;
  const rows = heightOfGrid(width) / (face + 8);
  expect(rows % 1).toBeGreaterThan(0.3);
  expect(rows % 1).toBeLessThan(0.7);
});
