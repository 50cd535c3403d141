import { expect, test } from 'vitest';
import { captionTags, mergeTags, normalizeTag, splitCaption } from './captionTags';

const many = Array.from({ length: 12 }, (_, at) => `#tag${String.fromCharCode(97 + at)}`);

test.each([
  ['a#b', 'a#b'],
  ['(#Tag)', '(|[#Tag]|)'],
  ['##Tag', '#|[#Tag]'],
  ['#1999 #_', '#1999 #_'],
  ['#__hello__', '[#__hello__]'],
  ['é#no #a\u200db!', 'é#no |[#a\u200db]|!'],
  ['#\u{20000}x', '[#\u{20000}x]'],
])('%s is cut into %s', (caption, pieces) => {
  const segments = splitCaption(caption);
  expect(segments.map(({ text, tag }) => (tag ? `[${text}]` : text)).join('|')).toBe(pieces);
  expect(segments.map(({ text }) => text).join('')).toBe(caption);
});

test('past the tenth tag all is plain, also a repeated one', () => {
  const segments = splitCaption(`${many.join(' ')} #taga`);
  expect(segments.filter(({ tag }) => tag)).toHaveLength(10);
  expect(segments.at(-1)).toEqual({ text: ' #tagk #tagl #taga' });
});

test('tags are lower case, trimmed, cut to 50 and listed once', () => {
  expect(captionTags(`#Café and #CAFÉ #__hi__ #${'X'.repeat(60)}`)).toEqual(['café', 'hi', 'x'.repeat(50)]);
  expect(captionTags(undefined)).toEqual([]);
});

test('a typed word gives its first tag or none', () => {
  const words = ['', '#', '##', '-x', '  ##Travel', 'Road trip', 'foo-bar', null];
  expect(words.map(normalizeTag)).toEqual([null, null, null, null, 'travel', 'road', 'foo', null]);
});

test('extra tags follow those of the caption while there is room', () => {
  expect(mergeTags('', ['b', 'a', 'b'])).toEqual(['b', 'a']);
  expect(mergeTags(many.join(' '), ['more'])).toEqual(captionTags(many.join(' ')));
});
