import { describe, expect, test } from 'vitest';
import { createNormaliser, shapeFromLevels } from './levelMeter';

const read = (readings: (number | null)[]) => {
  const normalise = createNormaliser(() => 0.5);
  return readings.map((reading) => normalise(reading));
};
const repeat = <T>(count: number, of: (index: number) => T) =>
  Array.from({ length: count }, (_, index) => of(index));

describe('levels', () => {
  test('a recorder that tells none shows nothing at first, then a swell', () => {
    const levels = read(repeat(14, () => null));
    expect(levels.slice(0, 12)).toEqual(repeat(12, () => null));
    expect(levels[12]).toBeGreaterThan(0.3);
  });

  test('one that always tells the same shows silence, then a swell', () => {
    const levels = read(repeat(46, () => -40));
    expect(levels.slice(0, 45)).toEqual(repeat(45, () => 0));
    expect(levels[45]).toBeGreaterThan(0.3);
  });

  test('a voice is followed from the eighth reading on', () => {
    const levels = read(repeat(12, (index) => (index % 2 === 0 ? -40 : -30)));
    expect(levels.slice(0, 7)).toEqual(repeat(7, () => 0));
    expect(levels[7]).toBeGreaterThan(0);
    expect(levels[9]).toBeGreaterThan(levels[8]!);
  });
});

test.each([
  [[0.5, 1], 4, [0.5, 0.5, 1, 1]],
  [[0.1], 3, [0.14, 0.14, 0.14]],
  [[], 2, [0.14, 0.14]],
  [[0.2, 0.9, 0.3, 0.4], 2, [0.9, 0.4]],
])('the levels %j make the %i bars of a take', (levels, count, bars) => {
  expect(shapeFromLevels(levels, count)).toEqual(bars);
});
