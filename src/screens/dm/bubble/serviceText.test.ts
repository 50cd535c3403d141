import { expect, test } from 'vitest';
import { serviceText } from './serviceText';

const ben = { name: 'Ben' } as never;

test.each([
  ['nickname', 'me', 'Bibi', 'You set a nickname: “Bibi”'],
  ['nickname', 'them', 'Bibi', 'Ben set your nickname to “Bibi”'],
  ['nickname', 'them', '', 'Ben removed your nickname'],
  ['theme', 'me', 'font:nowhere', 'You set the chat font to Default'],
  ['theme', 'them', 'default', 'Ben reset the chat theme'],
  ['theme', 'them', 'sky', 'Ben set the chat theme to Clear Sky'],
  ['call', 'them', 'Missed video call', 'Missed video call'],
] as const)('%s by %s: %s', (kind, from, text, said) => {
  expect(serviceText({ kind, from, text, sender: ben, duration_s: 0 })).toBe(said);
});

test('a call tells how long it was', () => {
  expect(serviceText({ kind: 'call', from: 'me', text: '', duration_s: 65 })).toBe('Call · 1:05');
});
