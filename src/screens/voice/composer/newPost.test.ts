import { expect, test } from 'vitest';
import { MAX_TAGS } from './hashtags';
import { hasText, NO_TEXT, textToSend } from './newPost';

test.each([
  [{}, false, '', ''],
  [{ caption: '  \n ' }, false, '', ''],
  [{ caption: '  hi ' }, true, 'hi', ''],
  [{ draft: 'jazz' }, true, '', 'jazz'],
  [{ tags: ['Jazz', 'live'], draft: 'live' }, true, '', 'Jazz live'],
])('%j', (typed, text, caption, topic) => {
  const post = { ...NO_TEXT, ...typed };
  expect(hasText(post)).toBe(text);
  expect(textToSend(post)).toEqual({ caption, topic });
});

test('a word in the field is never one tag too many', () => {
  const tags = Array.from({ length: MAX_TAGS }, (_, index) => `t${index}`);
  expect(textToSend({ ...NO_TEXT, tags, draft: 'more' }).topic).toBe(tags.join(' '));
});
