import { expect, test } from 'vitest';
import type { PostAnalytics } from '#/contract/analytics';
import { fmtCount, fmtDuration, fmtHours, per100, postedText, sharePercent, wholePercent } from './formats';
import { growthOf, localWeek } from './series';

test.each([
  [fmtCount, 9999.7, '9,999'],
  [fmtCount, -5, '0'],
  [fmtCount, 10_000, '10K'],
  [fmtCount, 12_345, '12.3K'],
  [fmtCount, 99_960, '100K'],
  [fmtCount, 999_999, '1M'],
  [fmtCount, 1_250_000, '1.3M'],
  [fmtCount, 2e9, '2B'],
  [fmtHours, 90, '1.5 min'],
  [fmtHours, 5400, '1.5 h'],
  [fmtDuration, undefined, '—'],
  [fmtDuration, 4.5, '4.5s'],
  [fmtDuration, 59.6, '1:00'],
  [fmtDuration, 605, '10:05'],
  [fmtDuration, 3725, '1h 02m'],
  [wholePercent, 1.2, '120%'],
  [sharePercent, 0.12, '12.0%'],
  [per100, 0.034, '3.4'],
])('%o of %s', (format, value, text) => {
  expect(format(value as number)).toBe(text);
});

test('a day old is days, always', () => {
  expect(postedText(1e9, 1e12 + 86_399_000)).toBe('23 h ago');
  expect(postedText(1e9, 1e12 + 86_400_000)).toBe('1 days ago');
});

const post = {
  created_at: 1e9,
  timeline: { hourly_first_48h: [1, 2, 3, 4, 5, 6, 7], views: [9], likes: [2, 0, 1] },
};
const after = (hours: number) => 1e12 + hours * 3_600_000;
const growth = (metric: 'views' | 'likes', hours: number) =>
  growthOf(post as unknown as PostAnalytics, metric, after(hours));

test('views of a young post grow by the hour, all else by the day', () => {
  expect(growth('views', 5.2).totals).toEqual([1, 3, 6, 10, 15, 21]);
  expect(growth('views', -1).totals).toEqual([1]);
  expect(growth('views', 48).hourly).toBe(true);
  expect(growth('views', 48.1).totals).toEqual([9]);
  expect(growth('likes', 1).totals).toEqual([2, 2, 3]);
});

test('a week moves with the time zone and wraps around its ends', () => {
  const utc = Array.from({ length: 7 }, () => Array<number>(24).fill(0));
  utc[6]![23] = 5;
  expect(localWeek(utc, 60)[0]?.[0]).toBe(5);
  expect(localWeek(utc, 330)[0]?.[5]).toBe(5);
  expect(localWeek(utc, -210)[6]?.[20]).toBe(5);
});
