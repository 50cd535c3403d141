import { isYounger } from './isWithin';
import { changeText, readText } from './keepText';

type Lists<Item> = Record<string, Item[]>;

/**
 * What an account's user has begun, in a list for each chat or post. A restart and other tabs find it here; if the store
 * fails, only this run knows of it.
 */
export interface AccountLists<Item> {
  read: (tag: string) => Promise<Lists<Item>>;
  change: (tag: string, id: string, next: (held: Item[]) => Item[]) => Promise<void>;
  /** Lists that get the same id become one. */
  rename: (tag: string, nameOf: (id: string) => string) => Promise<void>;
  /** The session is over. Answers what there was. */
  forget: (tag: string) => Promise<Item[]>;
}

/**
 * `key` is followed by the account's tag. `lasts` says for how many ms an item counts; a clock that was set back makes it
 * last longer, which does no harm.
 */
export function accountLists<Item extends { at: number }>(
  key: string,
  lasts: (item: Item) => number,
): AccountLists<Item> {
  const read = (text: string | null) => {
    const lists = Object.entries(storedLists<Item>(text)).map(
      ([id, held]) => [id, held.filter((item) => isYounger(lasts(item), item.at))] as const,
    );
    return Object.fromEntries(lists.filter(([, held]) => held.length > 0));
  };
  const changeAll = (tag: string, next: (lists: Lists<Item>) => Lists<Item>) =>
    changeText(key + tag, (text) => {
      const lists = Object.entries(next(read(text))).filter(([, held]) => held.length > 0);
      return lists.length > 0 ? JSON.stringify(Object.fromEntries(lists)) : null;
    }).catch(() => undefined);

  return {
    read: async (tag) => read(await readText(key + tag).catch(() => null)),
    change: (tag, id, next) => changeAll(tag, (lists) => ({ ...lists, [id]: next(lists[id] ?? []) })),
    rename: (tag, nameOf) =>
      changeAll(tag, (lists) => {
        const renamed: Lists<Item> = {};
        for (const [id, held] of Object.entries(lists)) (renamed[nameOf(id)] ??= []).push(...held);
        return renamed;
      }),
    async forget(tag) {
      let left: Item[] = [];
      await changeAll(tag, (lists) => {
        left = Object.values(lists).flat();
        return {};
      });
      return left;
    },
  };
}

/** Reads stored lists by their ids. What has another shape keeps nothing else from being read. */
export function storedLists<Item extends object>(text: string | null): Lists<Item> {
  const lists: Lists<Item> = {};
  for (const [id, held] of Object.entries(parse(text) ?? {}))
    if (Array.isArray(held)) lists[id] = held.filter((each) => each && typeof each === 'object');
  return lists;
}

function parse(text: string | null): unknown {
  try {
    return JSON.parse(text ?? 'null');
  } catch {
    return null;
  }
}
