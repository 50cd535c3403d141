import { expect, test } from 'vitest';
import { signedInText } from './signedInText';

const at = (...when: [number, number, number, number, number]) => new Date(...when).getTime() / 1000;

test('today counts from midnight; another day has its date', () => {
  const now = new Date(2026, 2, 10, 9, 0);
  expect(signedInText(at(2026, 2, 10, 0, 5), now)).toMatch(/^Today · .*05/);
  expect(signedInText(at(2026, 2, 9, 23, 55), now)).toMatch(/9.* · .*55/);
  expect(signedInText(at(2026, 2, 9, 23, 55), now)).not.toContain('Today');
  expect(signedInText(0, now)).toBe('');
});
