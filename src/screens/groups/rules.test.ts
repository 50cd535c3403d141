import { expect, test } from 'vitest';
import type { GroupMember } from '#/contract/chat';
import type { AlbumRow } from '#/lib/chat/albums';
import { typingText } from './GroupTypingBar';
import { seenBy } from './seenBy';
import { untilLabel } from './untilLabel';

test('the time left is rounded up', () => {
  const hour = 3_600;
  const cases: [number, string][] = [
    [-5, '1 min'],
    [30, '1 min'],
    [hour - 1, '60 min'],
    [1.5 * hour, '2 hr'],
    [24 * hour, '1 day'],
    [25 * hour, '2 days'],
    [49 * hour, '3 days'],
  ];
  for (const [left, text] of cases) expect(untilLabel(1_000 + left, 1e6)).toBe(text);
});

test('each member stands below the newest own message that they have read', () => {
  const row = (id: string, created_at: number, more: Partial<AlbumRow> = {}) =>
    ({ id, _key: id, from: 'me', kind: 'text', created_at, ...more }) as AlbumRow;
  const photos = [row('p1', 5), row('p2', 6)];
  const album = { key: 'x', id: 'x', n: 2, slots: 2, items: photos };
  const rows = [
    row('a', 1),
    row('b', 3),
    row('theirs', 4, { from: 'them' }),
    row('album', 5, { album }),
    row('tmp', 7, { state: 'sending' }),
  ];
  const members = Object.entries({ me: 9, never: 0, early: 0.5, first: 2, half: 5.5, all: 9 }).map(
    ([user_id, read_at]) => ({ user_id, read_at }) as GroupMember,
  );
  const seen = [...seenBy(rows, members, 'me')].map(([key, who]) => [key, who.map((each) => each.user_id)]);
  expect(seen).toEqual([
    ['a', ['first']],
    ['b', ['half']],
    ['album', ['all']],
  ]);
});

test('two who type are named, further ones are counted', () => {
  expect([['A'], ['A', 'B'], ['A', 'B', 'C']].map(typingText)).toEqual([
    'A is typing',
    'A and B are typing',
    'A, B and 1 more are typing',
  ]);
});
