import { useEffect, useState } from 'react';

const BATCH = 4;
const FIRST_MS = 60;
const NEXT_MS = 40;

/** How many of the `count` parts of a thing to draw by now: all, or with `staged` a few more at a time. null waits. */
export function useStaged(count: number, staged: boolean, thing: object | null): number {
  const [shown, setShown] = useState({ of: thing, batches: 0 });
  // At once: the batches of one thing would flash up as parts of the next.
  if (shown.of !== thing) setShown({ of: thing, batches: 0 });
  useEffect(() => {
    if (!staged || !thing || count === 0) return;
    const bring = (batches: number) => {
      setShown({ of: thing, batches });
      if (batches * BATCH < count) timer = setTimeout(() => bring(batches + 1), NEXT_MS);
    };
    let timer = setTimeout(() => bring(1), FIRST_MS);
    return () => clearTimeout(timer);
  }, [count, staged, thing]);
  return staged ? Math.min(count, shown.batches * BATCH) : count;
}
