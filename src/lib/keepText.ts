import * as kv from '#/platform/kv';
import { CACHE_KEYS } from './cacheKeys';

/** Stores a text that counts for more than a list that can be loaded again: a full store makes room for it. */
export async function keepText(key: string, text: string): Promise<void> {
  for (const cache of Object.values(CACHE_KEYS)) {
    await kv.set(key, text).catch(() => undefined);
    if ((await kv.get(key)) === text) return;
    await kv.remove(cache);
  }
  await kv.set(key, text);
}

let lastChange: Promise<unknown> = Promise.resolve();

/** Changes a stored text, one change after another. Another tab may have written it since this one last did. */
export function changeText(key: string, change: (stored: string | null) => string): Promise<void> {
  const done = lastChange.then(async () => keepText(key, change(await kv.get(key))));
  lastChange = done.catch(() => undefined);
  return done;
}
