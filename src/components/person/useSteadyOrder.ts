import { useEffect, useRef, useState } from 'react';
import { onStoryClosed } from '#/lib/stories/storyBuses';

/** How long the picture jumps into which a closed story has gone back. */
const JUMP_MS = 500;

/**
 * The indices of `ids` in the order to show them in. From `hold`, when one of their stories opens, until its picture has
 * jumped after the story closed, all keep their places; who is new meanwhile comes last.
 */
export function useSteadyOrder(ids: readonly string[]): { order: number[]; hold: () => void } {
  const shown = useRef(ids);
  const [held, setHeld] = useState<readonly string[] | null>(null);
  const jumping = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => {
    const stop = onStoryClosed(() => {
      clearTimeout(jumping.current);
      jumping.current = setTimeout(() => setHeld(null), JUMP_MS);
    });
    return () => {
      stop();
      clearTimeout(jumping.current);
    };
  }, []);
  const order = orderOf(ids, held);
  useEffect(() => {
    shown.current = order.map((index) => ids[index]!);
  });
  function hold() {
    // The next story may open while the last one's picture jumps.
    clearTimeout(jumping.current);
    setHeld(shown.current);
  }
  return { order, hold };
}

function orderOf(ids: readonly string[], held: readonly string[] | null): number[] {
  const indices = ids.map((_, index) => index);
  if (!held) return indices;
  const places = new Map(held.map((id, place) => [id, place]));
  const placeOf = (index: number) => places.get(ids[index]!) ?? held.length;
  return indices.sort((a, b) => placeOf(a) - placeOf(b));
}
