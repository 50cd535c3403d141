import { expect, test } from 'vitest';
import { albumOf, collapseAlbums, findAlbum, firstWaitOver, newAlbumId } from './albums';
import type { ChatRow } from './conversation/types';

const NOW = 1_000;
const picture = (id: string, alb: string, fields: Partial<ChatRow> = {}) =>
  ({ id, _key: id, from: 'me', kind: 'image', created_at: NOW - 30, pmeta: { alb }, ...fields }) as ChatRow;
const text = (id: string) => ({ id, _key: id, from: 'me', kind: 'text', created_at: NOW }) as ChatRow;

test.each(['x:2:2', 'x:0:11', ':0:3', 'x:a:3', 'x:1x:3', 'x:0:1', 'x:0:2:9'])('%s names no album', (tag) => {
  expect(albumOf(picture('a', tag))).toBeNull();
});

test('pictures of one pick are one row, in their order, where the first of them stands', () => {
  const rows = [
    text('before'),
    picture('c', 'x:2:3'),
    text('between'),
    picture('a', 'x:0:3', { state: 'sending' }),
    picture('a2', 'x:0:3', { sender: { user_id: 'u1' } as never }),
    picture('b', 'x:1:3', { state: 'failed' }),
    picture('other', 'x:1:3', { from: 'them', sender: { user_id: 'u2' } as never }),
  ];
  const collapsed = collapseAlbums(rows, NOW);
  expect(collapsed.map(({ id }) => id)).toEqual(['before', 'a2', 'between', 'other']);
  const [, album] = collapsed;
  expect(album).toMatchObject({ state: 'failed', album: { slots: 3, id: 'x' } });
  expect(findAlbum(collapsed, album?.album?.key ?? null)?.items.map(({ id }) => id)).toEqual([
    'a2',
    'b',
    'c',
  ]);
  const plain = [text('one')];
  expect(collapseAlbums(plain)).toBe(plain);
});

test('an album waits 90 seconds for its missing pictures; a single one is then a picture like others', () => {
  const two = [picture('a', 'x:0:4'), picture('b', 'x:1:4')];
  expect(collapseAlbums(two, NOW)[0]?.album).toMatchObject({ slots: 4, items: two });
  expect(collapseAlbums(two, NOW + 61)[0]?.album?.slots).toBe(2);
  expect([NOW, NOW + 60].map((now) => firstWaitOver(collapseAlbums(two, now)))).toEqual([NOW + 60, Infinity]);
  expect(collapseAlbums(two.slice(0, 1), NOW)[0]?.album?.slots).toBe(4);
  expect(collapseAlbums(two.slice(0, 1), NOW + 61)[0]).toBe(two[0]);
  expect(newAlbumId()).toMatch(/^[a-z0-9]{8,16}$/);
});
