import AsyncStorage from '@react-native-async-storage/async-storage';

/**
 * The phone writes a text of any length but can't read back a row of more than 2 MB, which a cache of chats
 * reaches. So a long text lies in several rows, and the row of its key says how many.
 */
const LONGEST_ROW = 500_000;
const SPLIT = '\u0001rows:';

/** By key: how many more rows its text takes, as far as this run knows. A shorter text must leave none behind. */
const rowCounts = new Map<string, number>();

/** By key, the last work on its rows. */
const turns = new Map<string, Promise<unknown>>();

/** Texts that stay on the phone. Nothing that protects an account belongs here: see `secure`. */
export function get(key: string): Promise<string | null> {
  return inTurn(key, () => read(key));
}

export function set(key: string, value: string): Promise<void> {
  return inTurn(key, () => write(key, value));
}

export function remove(key: string): Promise<void> {
  return inTurn(key, async () => {
    await AsyncStorage.multiRemove([key, ...rowKeys(key, await rowsOf(key))]);
    rowCounts.delete(key);
  });
}

/** Each text takes several steps, which later calls must neither overtake nor interrupt. */
function inTurn<T>(key: string, work: () => Promise<T>): Promise<T> {
  const result = (turns.get(key) ?? Promise.resolve()).then(work);
  const leave = () => {
    if (turns.get(key) === over) turns.delete(key);
  };
  const over: Promise<void> = result.then(leave, leave);
  turns.set(key, over);
  return result;
}

async function read(key: string): Promise<string | null> {
  const first = await AsyncStorage.getItem(key);
  const count = rowCount(first);
  if (count === 0) return first;
  const rows = (await AsyncStorage.multiGet(rowKeys(key, count))).map(([, row]) => row);
  return rows.includes(null) ? null : rows.join('');
}

async function write(key: string, value: string): Promise<void> {
  const before = await rowsOf(key);
  const rows = value.length <= LONGEST_ROW ? [] : split(value);
  const keys = rowKeys(key, Math.max(before, rows.length));
  rowCounts.set(key, keys.length);
  const entries = rows.map((row, index): [string, string] => [keys[index] ?? '', row]);
  await AsyncStorage.multiSet([[key, rows.length > 0 ? SPLIT + rows.length : value], ...entries]);
  if (keys.length === rows.length) return;
  await AsyncStorage.multiRemove(keys.slice(rows.length));
  rowCounts.set(key, rows.length);
}

async function rowsOf(key: string): Promise<number> {
  // Old installs may hold a row that is too long to be read.
  return rowCounts.get(key) ?? rowCount(await AsyncStorage.getItem(key).catch(() => null));
}

function rowCount(first: string | null): number {
  return first?.startsWith(SPLIT) ? Number(first.slice(SPLIT.length)) : 0;
}

function rowKeys(key: string, count: number): string[] {
  return Array.from({ length: count }, (_, index) => `${key}\u0001${index}`);
}

function split(value: string): string[] {
  const rows = [];
  for (let from = 0; from < value.length;) {
    let to = from + LONGEST_ROW;
    // An emoji is two units long, and half of one can't be stored.
    if (/[\uD800-\uDBFF]/.test(value.charAt(to - 1))) to -= 1;
    rows.push(value.slice(from, to));
    from = to;
  }
  return rows;
}
