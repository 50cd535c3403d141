import { expect, test, vi } from 'vitest';
import { createPaged, type Page } from './pages';
import { emitServerBack } from './serverBack';

interface Row {
  id: string;
}
const page = (ids: string, next: string | null): Page<Row> => ({
  rows: [...ids].map((id) => ({ id })),
  next,
});
const idsOf = (rows: readonly Row[]) => rows.map(({ id }) => id).join('');

test.each([
  ['somebody posts meanwhile', 'cdef', page('abcd', '4'), 'abcdef', '9'],
  ['posts are gone, and older ones move up', 'abcdef', page('acef', '6'), 'acef', '9'],
  ['what stands below stays', 'abcdef', page('abc', '3'), 'abcdef', '9'],
  ['so much is new that there may be a gap', 'efgh', page('abcd', '4'), 'abcd', '4'],
  ['everything fits into one page', 'abcdef', page('ab', null), 'ab', null],
])('a list that is refreshed: %s', async (_, shown, fresh, expected, next) => {
  const load = vi.fn(async (_place: string) => page('z', null));
  const list = createPaged<Row>(load, () => undefined);
  list.renew(null, page(shown, '9'));
  expect(idsOf(list.renew(page(shown, null).rows, fresh))).toBe(expected);
  list.more();
  expect(load.mock.calls).toEqual(next === null ? [] : [[next]]);
});

test('a page that failed is asked for once the server is back, also when the list was refreshed meanwhile', async () => {
  const load = vi.fn().mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce(page('cd', null));
  const added: string[] = [];
  const list = createPaged<Row>(load, (rows) => added.push(idsOf(rows)));
  const shown = list.renew(null, page('ab', '2'));
  list.more();
  list.more();
  await vi.waitFor(() => expect(load).toHaveBeenCalledTimes(1));
  list.renew(shown, page('ab', '2'));
  emitServerBack();
  await vi.waitFor(() => expect(added).toEqual(['cd']));
  list.more();
  expect(load.mock.calls).toEqual([['2'], ['2']]);
});
