import { expect, test } from 'vitest';
import { timeLeft } from './timeLeft';

test.each([
  [86_400, '1 day'],
  [90_000, '1 day 1 h'],
  [180_000, '2 days 2 h'],
  [3600, '1 h 0 min'],
  [86_399, '23 h 59 min'],
  [3599, '59 min 59 sec'],
  [60, '1 min 0 sec'],
  [59, '59 sec'],
  [-4, '0 sec'],
])('%i seconds', (seconds, text) => {
  expect(timeLeft(2_000_000 + seconds, 2_000_000_000)).toBe(text);
});
