import type { Scroller } from './fadedEnds';

/** For a list that begins at its lower edge: screen readers go through its rows as they stand, from the top down. */
export function readUpwards(_list: Scroller): () => void {
  return () => undefined;
}
