import { expect, test } from 'vitest';
import { agoText } from './agoText';

test.each([
  [-5, 'just now'],
  [59, 'just now'],
  [60, '1m ago'],
  [3599, '59m ago'],
  [3600, '1h ago'],
  [86_400, '1d ago'],
])('%i seconds ago', (seconds, text) => {
  const now = 1_800_000_000_000;
  expect(agoText(now / 1000 - seconds, now)).toBe(text);
});
