import { useContext, useEffect, useState } from 'react';
import { BackPlaceContext } from '#/lib/backLayers';

/** How long a tap waits for a second one before it opens the note. */
const WAIT_MS = 230;

/** Tells one tap on a bubble from two on the same one. A tap just before the page closes opens nothing. */
export function useBubbleTaps() {
  const [waiting] = useState(() => new Map<string, ReturnType<typeof setTimeout>>());
  useEffect(() => () => waiting.forEach(clearTimeout), [waiting]);

  const page = useContext(BackPlaceContext);

  return function tap(bubble: string, once: () => void, twice: () => void) {
    const first = waiting.get(bubble);
    clearTimeout(first);
    waiting.delete(bubble);
    if (first !== undefined) return twice();
    const opening = page?.opened;
    const timer = setTimeout(() => {
      waiting.delete(bubble);
      if (page?.opened === opening) once();
    }, WAIT_MS);
    waiting.set(bubble, timer);
  };
}
