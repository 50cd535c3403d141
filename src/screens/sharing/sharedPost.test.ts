import { expect, test } from 'vitest';
import { shareText, storyCard, type Shared } from './sharedPost';

const voice = (caption: string) =>
  ({ kind: 'voice', post: { id: '42', handle: 'alice', caption } }) as unknown as Shared;
const moment = (caption: string) =>
  ({
    kind: 'moment',
    post: { id: '7', author: { username: 'bob' }, media_kind: 'video', caption },
  }) as unknown as Shared;

test.each([
  [voice('Hi'), 'Listen to alice: "Hi" on Kivo\nmorvex://post/42'],
  [voice(''), 'Listen to a voice post from alice on Kivo\nmorvex://post/42'],
  [moment('Sea'), 'Check out @bob: "Sea" on Kivo\nmorvex://moment/7'],
  [moment(''), 'Check out a video from @bob on Kivo\nmorvex://moment/7'],
])('the text for other apps, case %#', (shared, text) => {
  expect(shareText(shared)).toBe(text);
});

test('a long caption reaches a story cut, never in the middle of an emoji', () => {
  expect(storyCard(voice(`${'a'.repeat(139)}😀`)).caption).toBe('a'.repeat(139));
});
