import { expect, test } from 'vitest';
import { wordsWidth } from './wordsWidth';

const MOST = 240;

test.each([
  { text: 'home by nine', width: 118 },
  // Otherwise it would be broken in two.
  { text: 'oh, congratulations', width: 210 },
  { text: 'so long that it takes the whole card, and no more lines than it would anyway. ok', width: 220 },
])('“$text” stands between the figures as far as it can', ({ text, width }) => {
  expect(wordsWidth(text)).toBe(width);
  expect(width).toBeLessThan(MOST);
});
