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
