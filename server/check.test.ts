import { expect, test } from 'vitest';
import * as check from './check';

test.each(['', ' \n', '\0', '\u200b\u2060\ufeff', '\u3164', '\u2800', '\u202e'])(
  'a text without anything to see is none: %j',
  (text) => {
    expect(() => check.text(text, 'Your name')).toThrow('Your name is missing');
    expect(check.optionalText(text, 'Your bio')).toBeNull();
  },
);

test.each([
  [' Ada\n\n\nLovelace\t', 'Ada Lovelace'],
  ['Ada \u202eecalevoL', 'Ada ecalevoL'],
  ['می\u200cخواهم 👩‍👧 ❤️', 'می\u200cخواهم 👩‍👧 ❤️'],
])('a name stands in one line and turns nothing round: %j', (name, read) => {
  expect(check.name(name, 'Your name')).toBe(read);
});

test.each([
  [' Look\nhere\n \n\nNothing ', 'Look\nhere\n\nNothing'],
  [`Look${'\n\u200b'.repeat(290)}\n  here`, 'Look\n\n  here'],
  ['Hello\r\nthere', 'Hello\r\nthere'],
  ['\u200b\n', ''],
])('nobody has to scroll past empty lines: %j', (text, read) => {
  expect(check.paragraphs(text, 'The caption')).toBe(read);
});
