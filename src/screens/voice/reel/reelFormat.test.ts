import { expect, test } from 'vitest';
import { fmtCount, fmtMeta } from './reelFormat';

test.each([
  [999, '999'],
  [1_234, '1.2k'],
  [15_000, '15k'],
  [123_456, '123k'],
  [999_950, '1000k'],
  [1_000_000, '1m'],
  [2_500_000, '2.5m'],
  [-3, '0'],
])('%d reads %s', (count, text) => expect(fmtCount(count)).toBe(text));

test.each([
  [1, 3, '1 view  ·  3m ago'],
  [2, 59, '2 views  ·  59m ago'],
  [0, 1440, '1d ago'],
  [0, 1439, '23h ago'],
])('%d views, %d minutes ago', (views, minutes, text) => expect(fmtMeta(views, minutes)).toBe(text));
