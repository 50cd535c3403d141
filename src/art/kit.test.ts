/*
 * Pins exact results of the drawing helpers, so that a change to a formula or to its rounding,
 * which would alter finished pictures, fails here.
 */
import { expect, test } from 'vitest';
import { pick, r1, r3, rng, starPath } from './kit';
import { curve } from './svg';

test('a seed always gives the same numbers, whatever stands behind its point', () => {
  const next = rng(1);
  expect([next(), next(), next()]).toEqual([0.6270739405881613, 0.002735721180215478, 0.5274470399599522]);
  expect(rng(2.9)()).toBe(rng(2)());
  // Seeds wrap at 32 bits, so -5 and 4294967291 start the same run.
  expect(rng(-5)()).toBe(rng(2 ** 32 - 5)());
  expect(pick(() => 0.999, ['a', 'b', 'c'])).toBe('c');
});

test('numbers are rounded halves up, and scales keep their long tails', () => {
  expect([-2.25, 2.25, -0.04].map((value) => `${r1(value)}`)).toEqual(['-2.2', '2.3', '0']);
  expect([1.23456, 2.919].map((value) => `${r3(value)}`)).toEqual(['1.235', '2.9189999999999996']);
});

test('a star begins at its top and has a corner for every tip and notch', () => {
  const star = starPath(5, 12, 5.2);
  expect(star).toMatch(/^M0,-12L.*Z$/);
  expect(star.split('L')).toHaveLength(10);
});

test('a line through the four ends of a circle is that circle', () => {
  // 5.52 is 10 times 0.552, the usual handle length for a quarter circle.
  const marks = [[0, -10], [10, 0], [0, 10], [-10, 0]] as const; // prettier-ignore
  expect(curve(marks, true)).toMatch(/^M0 -10C5.52 -10 10 -5.52 10 0C/);
});
