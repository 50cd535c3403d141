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

/** Changes a stored text, one change after another. Another tab may have written it since this one last did. */
export function changeText(key: string, change: (stored: string | null) => string): Promise<void> {
  return inTurn(async () => keepText(key, change(await kv.get(key))));
}
