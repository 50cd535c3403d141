import { expect, test } from 'vitest';
import { fmtCount } from './fmtCount';

test.each([
  [999, '999'],
  [1000, '1K'],
  [1050, '1K'],
  [1250, '1.2K'],
  [4100, '4.1K'],
  [9999, '9.9K'],
  [10000, '10K'],
  [999_999, '999K'],
  [1_000_000, '1M'],
  [1_500_000_000, '1.5B'],
  [12e12, '12000B'],
  [12.9, '12'],
  ['1800', '1.8K'],
  [-5, '0'],
  ['many', '0'],
  [undefined, '0'],
])('%s is shown as %s', (count, text) => expect(fmtCount(count)).toBe(text));
