import { expect, test } from 'vitest';
import { barPattern, playTime, trackOf } from './barPattern';

test('a seed always gives the same bars', () => {
  const heights = barPattern('abc').slice(0, 4);
  expect(heights.map((height) => Number((height * 26).toFixed(2)))).toEqual([18.75, 16.69, 11.11, 17.13]);
  // The hash of this seed is past the largest signed number.
  const [a, b] = [940 / 159, -19 / 271];
  const waves = 0.55 * Math.abs(Math.sin(a)) + 0.3 * Math.abs(Math.sin(b)) + 0.15 * Math.abs(Math.sin(a * b));
  expect(barPattern('abcdefg')[0]).toBeCloseTo(0.22 + 0.78 * waves, 6);
});

test('the track ends with a bar, and times grow hours', () => {
  expect([100, 30].map((width) => Number(trackOf(width).track.toFixed(1)))).toEqual([94.8, 40.8]);
  expect([0, 65, 59.9, 3600, 3725, -1].map(playTime)).toEqual([
    '0:00',
    '1:05',
    '0:59',
    '1:00:00',
    '1:02:05',
    '0:00',
  ]);
});
