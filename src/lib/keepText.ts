import * as kv from '#/platform/kv';
import { CACHE_KEYS } from './cacheKeys';
import { createQueue } from './queue';

/** Stores a text that counts for more than a list that can be loaded again: a full store makes room for it. */
export async function keepText(key: string, text: string): Promise<void> {
  for (const cache of Object.values(CACHE_KEYS)) {
    await kv.set(key, text).catch(() => undefined);
    if ((await kv.get(key)) === text) return;
    await kv.remove(cache);
  }
  await kv.set(key, text);
}

const inTurn = createQueue();

/** A stored text with all changes that were begun before. */
export const readText = (key: string): Promise<string | null> => inTurn(() => kv.get(key));

/**
 * Changes a stored text, one change after another; null removes it. Another tab may have written it since this one last
 * did.
 */
export function changeText(key: string, change: (stored: string | null) => string | null): Promise<void> {
  return inTurn(async () => {
    const text = change(await kv.get(key));
    await (text === null ? kv.remove(key) : keepText(key, text));
  });
}
