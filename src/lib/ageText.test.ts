import { expect, test } from 'vitest';
import { ageText } from './ageText';

test('ages are whole units, and a clock that runs ahead reads "now"', () => {
  const ages = [-9, 59, 60, 3_599, 3_600, 86_399, 86_400].map((ago) => ageText(1_000_000 - ago, 1e9));
  expect(ages).toEqual(['now', 'now', '1m', '59m', '1h', '23h', '1d']);
});
