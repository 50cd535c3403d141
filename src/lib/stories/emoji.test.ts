/*
 * Pins the size of each emoji group and checks the flattened list for repeats and for items that
 * would show as more than one picture.
 */
import { expect, test } from 'vitest';
import { EMOJI_GROUPS } from './emoji';

test('every group is full, every item is one picture, and only the note stands twice', () => {
  expect(EMOJI_GROUPS.map(({ items }) => items.length)).toEqual([113, 59, 37, 72, 88, 105, 91, 65]);
  const all = EMOJI_GROUPS.flatMap(({ items }) => items);
  expect(all.filter((item) => item.endsWith('\uFE0F'))).toHaveLength(56);
  expect(all.filter((item) => item.includes('\u200D'))).toHaveLength(4);
  expect(all.filter((item, at) => all.indexOf(item) !== at)).toEqual(['🎵']);
  const onePicture = /^(\p{Emoji_Presentation}|\p{Emoji}\uFE0F)(\u200D\p{Emoji_Presentation})?$/u;
  expect(all.filter((item) => !onePicture.test(item))).toEqual([]);
});
