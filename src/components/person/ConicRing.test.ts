import { expect, test } from 'vitest';
import { ringPicture } from './ConicRing';

test('the colours run once around the ring and close it', () => {
  const colors = Array.from(ringPicture(66, 3, 150, 72).matchAll(/fill="([^"]+)"/g), ([, color]) => color);
  expect(colors).toHaveLength(72);
  expect([colors[0], colors[18], colors[36], colors[54]]).toEqual([
    'rgb(255,177,61)',
    'rgb(255,122,92)',
    'rgb(255,92,122)',
    'rgb(255,122,92)',
  ]);
});
