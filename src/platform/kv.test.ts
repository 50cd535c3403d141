import { expect, test, vi } from 'vitest';
import type * as Kv from './kv';

/** The phone's store: UTF-8 rows, of which it can't read one that is longer than 2 MB. */
const rows = vi.hoisted(() => new Map<string, Buffer>());
vi.mock('@react-native-async-storage/async-storage', () => {
  const getItem = async (key: string) => {
    const row = rows.get(key);
    if (row && row.length > 2_000_000) throw new Error('Row too big to fit into CursorWindow');
    return row?.toString() ?? null;
  };
  const setItem = async (key: string, value: string) => void rows.set(key, Buffer.from(value));
  const store = {
    getItem,
    setItem,
    multiGet: (keys: string[]) => Promise.all(keys.map(async (key) => [key, await getItem(key)])),
    multiSet: (entries: [string, string][]) => Promise.all(entries.map((entry) => setItem(...entry))),
    multiRemove: async (keys: string[]) => keys.forEach((key) => rows.delete(key)),
  };
  return { default: store };
});

// By its whole name, since tests find the browser's half otherwise.
const { get, set, remove } = await vi.importActual<typeof Kv>('./kv.ts');

test('a text longer than the phone reads at once comes back whole', async () => {
  for (const text of [`x${'🎤'.repeat(700_000)}`, '語'.repeat(1_500_000), 'short again']) {
    await set('tv.threadCache.v1', text);
    expect((await get('tv.threadCache.v1')) === text).toBe(true);
  }
  await set('tv.threadCache.v1', 'a'.repeat(1_200_000));
  await remove('tv.threadCache.v1');
  expect(await get('tv.threadCache.v1')).toBeNull();
  expect(rows.size).toBe(0);
});

test('what a long text held is gone from the phone when a short one takes its place', async () => {
  await set('tv.threadCache.v1', 'secret'.repeat(200_000));
  await set('tv.threadCache.v1', 'short');
  expect([...rows.values()].map(String)).toEqual(['short']);
});

test('of writes that overlap, the last one stays', async () => {
  const long = 'old'.repeat(400_000);
  await Promise.all([set('tv.snap.v1', long), set('tv.snap.v1', 'new')]);
  expect(await get('tv.snap.v1')).toBe('new');
  const [, between] = await Promise.all([set('tv.snap.v1', long), get('tv.snap.v1'), remove('tv.snap.v1')]);
  expect([between === long, await get('tv.snap.v1')]).toEqual([true, null]);
});
