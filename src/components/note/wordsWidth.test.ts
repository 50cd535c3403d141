import { expect, test } from 'vitest';
import { wordsWidth } from './wordsWidth';

const MOST = 240;

test.each([
  { text: 'home by nine', width: 118 },
  // On a narrow phone the figures stand closer together.
  { text: 'home by nine', scale: 0.75, width: 88.5 },
  // Otherwise it would be broken in two.
  { text: 'oh, congratulations', width: 210 },
  { text: 'so long that it takes the whole card, and no more lines than it would anyway. ok', width: 220 },
])('“$text” stands between the figures as far as it can', ({ text, scale = 1, width }) => {
  expect(wordsWidth(text, scale)).toBe(width);
  expect(width).toBeLessThan(MOST);
});
