import { expect, test } from 'vitest';
import { buildBars, hashStr, mulberry32, pastel } from './seeded';

// Pictures seen by others are made from these numbers, so they are written out here.

test('hashes whole UTF-16 code units', () => {
  expect(hashStr('')).toBe(2166136261);
  expect(hashStr('abc')).toBe(440920331);
  // One unit above 255 is mixed in whole: splitting it into bytes would give another number.
  expect(hashStr('ж')).toBe(Math.imul(0x811c9dc5 ^ 0x436, 16777619) >>> 0);
  expect([pastel(), pastel('abc')]).toEqual(['hsl(61 55% 55%)', 'hsl(251 55% 55%)']);
});

test('draws the same numbers and bars from a seed', () => {
  const next = mulberry32(1);
  expect([next(), next(), next()].map((it) => it.toFixed(6))).toEqual(['0.627074', '0.002736', '0.527447']);
  expect(mulberry32(2 ** 32 + 1.9)()).toBe(mulberry32(1)());
  expect(buildBars(1, 4).map((it) => it.toFixed(4))).toEqual(['0.2744', '0.6415', '0.5812', '0.8498']);
  expect(buildBars(1, 0)).toEqual([]);
});
