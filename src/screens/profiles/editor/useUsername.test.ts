import { expect, test } from 'vitest';
import { changesLeft } from './useUsername';

const MINUTE = 60;
const HOUR = 60 * MINUTE;

test.each([
  [2 * 24 * HOUR + 3 * HOUR, '2d 3h'],
  [4 * HOUR + 5 * MINUTE, '4h 5m'],
  [7 * MINUTE, '7m'],
  [59, '1m'],
])('%s seconds until the next change read %s', (seconds, wait) => {
  const text = changesLeft({ remaining: 0, next_available_at: 1_000 + seconds }, 1_000_000);
  expect(text).toBe(`No changes left — next one available in ${wait}`);
});
