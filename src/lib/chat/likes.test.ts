import { expect, test, vi } from 'vitest';
import type { LikeUser, MessageLikes } from '#/contract/chat';
import { HEART, NO_LIKES, reactedLikes, toggledLikes } from './likes';

vi.mock('#/crypto/state', () => ({ me: () => 'u-anna' }));

const me = { username: 'anna' };
const user = (username: string, emoji?: string) =>
  ({ user_id: `u-${username}`, username, ...(emoji && { emoji }) }) as LikeUser;
const likes = (users: LikeUser[], mine = false): MessageLikes => ({
  ...NO_LIKES,
  count: users.length,
  users,
  mine,
});

test('a heart is given and taken back; it takes another reaction of one’s own along', () => {
  const given = toggledLikes(null, me);
  expect(given).toMatchObject({ count: 1, mine: true, emojis: [HEART], mine_emoji: HEART });
  expect(given.users[0]).toMatchObject({ me: true, name: 'anna' });
  expect(toggledLikes(given, me)).toEqual(NO_LIKES);
  // The server's entry doesn't say that it is one's own.
  const reacted = likes([user('anna', '😂'), user('bo')], true);
  expect(toggledLikes(reacted, me)).toMatchObject({
    count: 1,
    mine: false,
    emojis: [HEART],
    mine_emoji: null,
  });
});

test('whoever has taken one’s old name keeps their reaction, and one’s own is known by any name', () => {
  const renamed = { ...user('anna', '😂'), username: 'anne' };
  const other = { ...user('bo'), username: 'anna' };
  expect(toggledLikes(likes([renamed, other], true), me).users).toEqual([other]);
});

test('the most frequent emoji comes first, of equals the one that was there first', () => {
  const others = ['😂', undefined, '😂', undefined].map((emoji, index) => user(`u${index}`, emoji));
  const next = reactedLikes(likes(others), me, '👍');
  expect(next.emojis).toEqual(['😂', HEART, '👍']);
  expect(reactedLikes(next, me, null)).toMatchObject({ count: 4, mine: false, emojis: ['😂', HEART] });
});
