/*
 * Checks how a page is fitted into a screen and how a photo covers it.
 */
import { expect, test } from 'vitest';
import { centredIn, covering, pageOn } from './storyPage';

const screen = { w: 400, h: 800 };

// At 0.4 the full height needs a width of 320, which fits. At 0.625 it would need 500, so the
// width stays 400 and the height becomes 640.
test.each([
  ['of a taller page leaves room beside it', 0.4, { w: 320, h: 800 }],
  ['of a wider page leaves room above and below', 0.625, { w: 400, h: 640 }],
  ['of an older story fills the screen', undefined, screen],
  ['of a page as thin as a line fills the screen', 0.01, screen],
])('a story %s', (_, aspect, page) => {
  expect(pageOn(screen, { aspect })).toEqual(page);
});

test.each([
  ['wide', 0.5, { w: 1600, h: 800 }],
  ['tall', 4, { w: 400, h: 1600 }],
  ['of unknown shape', null, screen],
])('a photo that is %s covers its page from the middle', (_, ar, size) => {
  expect(covering(screen, ar)).toEqual(size);
  const { left, top } = centredIn(screen, size);
  // An oversized photo gets negative offsets: (400 - 1600) / 2 is -600, and -1200 + 1600 is 400
  // again.
  expect([left * 2 + size.w, top * 2 + size.h]).toEqual([screen.w, screen.h]);
});
