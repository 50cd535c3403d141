import { useSyncExternalStore } from 'react';
import { ageText } from '#/lib/ageText';

const TICK_MS = 15_000;

const readers = new Set<() => void>();
let clock: ReturnType<typeof setInterval> | undefined;

/** One clock for all that show how old something is. */
function onTick(reader: () => void): () => void {
  readers.add(reader);
  clock ??= setInterval(() => readers.forEach((read) => read()), TICK_MS);
  return () => {
    readers.delete(reader);
    if (readers.size > 0) return;
    clearInterval(clock);
    clock = undefined;
  };
}

/** How long ago it was. Draws again only when that reads differently. */
export function Age({ at }: { at: number }) {
  const read = () => ageText(at);
  return useSyncExternalStore(onTick, read, read);
}
