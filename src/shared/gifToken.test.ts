import { expect, test } from 'vitest';
import { cutText, shorten } from './cutText';
import { gifPreviewText, gifToken, parseGif } from './gifToken';

test.each([
  ['[[giphy:aB3d:1.5:g]]', { id: 'aB3d', ar: 1.5, sticker: false }, 'GIF'],
  [' \n[[giphy:aB3d:0:s]] ', { id: 'aB3d', ar: 1, sticker: true }, 'Sticker'],
  ['[[giphy:abc:1:g]]', null],
  [`[[giphy:${'a'.repeat(41)}:1:g]]`, null],
  ['[[giphy:ab-d:1:g]]', null],
  ['[[giphy:aB3d:100:g]]', null],
  ['[[giphy:aB3d:1.555:g]]', null],
  ['look: [[giphy:aB3d:1:g]]', null],
])('%j', (text, gif, preview = text) => {
  expect(parseGif(text)).toEqual(gif && expect.objectContaining(gif));
  expect(gifPreviewText(text)).toBe(preview);
});

test('a token is written with a ratio that the views can draw', () => {
  expect(gifToken({ id: 'aB3d', w: 200, h: 50 }, false)).toBe('[[giphy:aB3d:0.30:g]]');
  expect(gifToken({ id: 'aB3d', w: 100, h: 400 }, true)).toBe('[[giphy:aB3d:3.00:s]]');
  expect(gifToken({ id: 'aB3d' }, false)).toBe('[[giphy:aB3d:1.00:g]]');
});

test('a text is cut beside an emoji, never through it', () => {
  expect(cutText('ab😀', 3)).toBe('ab');
  expect(cutText('ab😀', 4)).toBe('ab😀');
  expect(shorten('ab c😀d', 5)).toBe('ab c…');
  expect(shorten('ab   cd', 4)).toBe('ab…');
  expect(shorten('ab', 2)).toBe('ab');
});
