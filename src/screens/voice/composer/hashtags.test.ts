import { expect, test } from 'vitest';
import { addTag, MAX_TAGS, readTagField } from './hashtags';

test.each([
  ['Hello, World foo', ['Hello', 'World'], 'foo'],
  ['#music!', [], 'music'],
  ['hello Hello hello ', ['hello', 'Hello'], ''],
  ['one,\n two_2 ,, ', ['one', 'two_2'], ''],
  [' émoji 🎙 !!! x', ['moji'], 'x'],
])('%j in the tag field', (text, tags, draft) => {
  expect(readTagField([], text)).toEqual({ tags, draft });
});

test('no tag follows the last one allowed', () => {
  const full = Array.from({ length: MAX_TAGS }, (_, index) => `tag${index}`);
  expect(addTag(full, 'more')).toEqual(full);
  expect(readTagField(full.slice(1), 'a b c ').tags).toEqual([...full.slice(1), 'a']);
});
