import { useSyncExternalStore } from 'react';
import { onActivity } from '#/platform/appState';

const TICK_MS = 15_000;

const readers = new Set<() => void>();
let stop: (() => void) | undefined;

/** One clock for all that tells of times. What a phone shows when it is looked at again may be hours old. */
function onTick(reader: () => void): () => void {
  readers.add(reader);
  stop ??= start(() => readers.forEach((read) => read()));
  return () => {
    readers.delete(reader);
    if (readers.size > 0) return;
    stop?.();
    stop = undefined;
  };
}

function start(tick: () => void): () => void {
  const clock = setInterval(tick, TICK_MS);
  const stopFollowing = onActivity(tick);
  return () => {
    clearInterval(clock);
    stopFollowing();
  };
}

/** What becomes something else as time passes, such as "3m": draws again only then. */
export function useTimed<T extends string | number | null>(read: () => T): T {
  return useSyncExternalStore(onTick, read, read);
}

/** The midnight before, in ms. */
export const useToday = () => useTimed(() => new Date().setHours(0, 0, 0, 0));
