import { describe, expect, test } from 'vitest';
import type { DmMessage } from '#/contract/chat';
import type { OwnMessage } from './adapter';
import { directAdapter } from './direct';
import { groupAdapter } from './group';
import { mergePage, type Standing } from './merge';
import type { ChatRow } from './types';

const NOW = 10_000_000;
const at = (secondsAgo: number) => NOW / 1000 - secondsAgo;
const message = (id: string, secondsAgo: number, fields: Partial<DmMessage> = {}) =>
  ({ id, from: 'them', kind: 'text', text: id, created_at: at(secondsAgo), ...fields }) as DmMessage;
const row = (id: string, secondsAgo: number, fields: Partial<ChatRow> = {}): ChatRow => ({
  ...message(id, secondsAgo),
  _key: id,
  ...fields,
});
const own = (id: string, secondsAgo: number, fields: Partial<OwnMessage> = {}): OwnMessage => ({
  id,
  client_id: `client ${id}`,
  kind: 'text',
  text: 'hi',
  created_at: at(secondsAgo),
  reply: null,
  state: 'sending',
  ...fields,
});

const standing = (fields: Partial<Standing>): Standing => ({
  rows: [],
  own: [],
  keys: new Map(),
  cameAt: new Map(),
  hasOlder: false,
  heldLikes: () => null,
  welcomes: true,
  ...fields,
});
const rulesOf = ({ rules, claims }: ReturnType<typeof directAdapter | typeof groupAdapter>) => ({
  ...rules,
  fullPage: rules.fullPage.later,
  claims,
});
const direct = rulesOf(
  directAdapter('token', 'anna', { thread_id: null, user: { user_id: 'u2', username: 'bo' } }),
);
const group = rulesOf(groupAdapter('token', 'anna', 'g1'));
const merge = (fields: Partial<Standing>, page: DmMessage[], rules = direct, startedAt = NOW - 100) =>
  mergePage(standing(fields), page, startedAt, rules, NOW);
const ids = ({ rows }: { rows: ChatRow[] }) => rows.map(({ id }) => id).join(' ');

test('an answer that tells nothing new leaves the very same list and rows', () => {
  const page = [message('a', 30, { likes: { count: 0 } as never }), message('b', 20)];
  const { rows } = merge({}, page);
  const again = merge({ rows }, structuredClone(page));
  expect(again.rows).toBe(rows);
  const edited = merge({ rows }, [page[0]!, { ...page[1]!, text: 'changed' }]);
  expect(edited.rows[0]).toBe(rows[0]);
  expect(edited.rows[1]).toMatchObject({ text: 'changed', _key: 'b' });
});

describe('rows that an answer lacks', () => {
  const mine = row('mine', 30, { from: 'me', _key: 'tmp1' });
  const rows = [row('old', 900), row('a', 60), row('b', 50), row('came', 2), mine];
  const keys = new Map([['mine', 'tmp1']]);
  test.each([
    ['go, but not what came meanwhile, nor one’s own of the last minute', direct, {}, 'a came mine'],
    ['go in a group at once', group, {}, 'a came'],
    ['stay where older pages are on show', group, { hasOlder: true }, 'old a came'],
  ])('%s', (_, rules, fields, left) => {
    const cameAt = new Map([['came', NOW - 50]]);
    const merged = merge({ rows, keys, cameAt, ...fields }, [message('a', 60)], rules);
    expect(ids(merged).split(' ').sort()).toEqual(left.split(' ').sort());
  });
});

describe('an own message is known again', () => {
  const claimed = (owns: OwnMessage[], page: DmMessage[], rules = direct) =>
    merge({ own: owns }, page, rules).confirmed.map(({ own: { id }, id: server }) => `${id} is ${server}`);
  const mine = (id: string, secondsAgo: number, fields: Partial<DmMessage> = {}) =>
    message(id, secondsAgo, { from: 'me', text: 'hi', ...fields });

  test('by the id that the phone gave it, whatever else fits', () => {
    const page = [
      mine('a', 9, { client_id: 'client tmp2' }),
      mine('b', 8, { client_id: 'of another phone' }),
    ];
    expect(claimed([own('tmp1', 10), own('tmp2', 9)], page)).toEqual(['tmp2 is a']);
  });

  test('else by what it says, oldest with oldest, within what each kind of chat allows', () => {
    const two = [own('tmp1', 10, { state: 'failed' }), own('tmp2', 9)];
    expect(claimed(two, [mine('a', 9), mine('b', 8)])).toEqual(['tmp1 is a', 'tmp2 is b']);
    expect(claimed([own('tmp1', 200)], [mine('a', 9)])).toEqual([]);
    expect(claimed([own('tmp1', 200)], [mine('a', 9)], group)).toEqual(['tmp1 is a']);
    expect(claimed([own('tmp1', 1)], [mine('a', 9)], group)).toEqual([]);
    const post = { kind: 'post', post_id: 'p1' } as const;
    expect(
      claimed([own('tmp1', 1, post)], [mine('a', 1, { ...post, post_id: 'p2' }), mine('b', 1, post)]),
    ).toEqual(['tmp1 is b']);
  });
});

test('only what is newer than all that was shown slides in, and only once', () => {
  const rows = [row('b', 50)];
  const page = [message('a', 60), message('b', 50), message('c', 5), message('d', 4, { from: 'me' })];
  const merged = merge({ rows }, page);
  expect(merged.rows.map(({ arrivedAt }) => arrivedAt)).toEqual([undefined, undefined, NOW, undefined]);
  const later = mergePage(standing({ rows: merged.rows }), structuredClone(page), NOW, direct, NOW + 9);
  expect(later.rows).toBe(merged.rows);
  expect(merge({ rows: [], welcomes: false }, page).rows.some((each) => each.arrivedAt)).toBe(false);
});
