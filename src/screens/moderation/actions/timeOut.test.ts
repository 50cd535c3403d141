import { expect, test } from 'vitest';
import { amountOf, hoursOf } from './timeOut';

test.each([
  ['', 1, 24],
  ['90', 1 / 60, 1.5],
  ['0', 24, 0],
  ['.', 1, 0],
  ['1.2.3', 1, 0],
])('an amount of %j', (amount, unit, hours) => {
  expect(hoursOf(amount, unit, 24)).toBeCloseTo(hours);
});

test('a comma is no decimal point', () => {
  expect(amountOf('1,5 h')).toBe('15');
});
