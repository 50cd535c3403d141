import { expect, test } from 'vitest';
import { averageLabel, barHeight, durationText, weekdayOf } from './timeTexts';

test.each([
  [3725, '1h 2m'],
  [125, '2m 5s'],
  [59.6, '1m 0s'],
  [0, '0s'],
  [-3, '0s'],
  [undefined, '0s'],
  [3599, '59m 59s'],
  [3600, '1h 0m'],
  [86_399, '23h 59m'],
])('%s seconds read %s', (seconds, text) => {
  expect(durationText(seconds)).toBe(text);
});

test('a day keeps its weekday in every time zone', () => {
  expect(weekdayOf('2024-03-10')).toBe('Sunday');
});

test.each([
  [0, '7 days'],
  [1, '1 day'],
  [3, '3 days'],
  [9, '7 days'],
])('an average over %i days', (avg_days, words) => {
  expect(averageLabel({ avg_days })).toBe(`Daily average (${words})`);
});

test('the busiest day is 100 high, an empty one 4', () => {
  const days = [{ seconds: 0 }, { seconds: 50 }, { seconds: 200 }];
  expect(days.map(({ seconds }) => barHeight(seconds, days))).toEqual([4, 25, 100]);
  expect(barHeight(0, [{ seconds: 0 }])).toBe(4);
});
