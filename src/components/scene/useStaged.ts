import { useEffect, useState } from 'react';

const BATCH = 4;
const FIRST_MS = 60;
const NEXT_MS = 40;

/** How many of `count` things to draw by now: all of them, or with `staged` a few more at a time. `from` begins anew. */
export function useStaged(count: number, staged: boolean, from: object | null): number {
  const [batches, setBatches] = useState(0);
  useEffect(() => {
    if (!staged || !from || count === 0) return;
    const bring = (batch: number) => {
      setBatches(batch);
      if (batch * BATCH < count) timer = setTimeout(() => bring(batch + 1), NEXT_MS);
    };
    let timer = setTimeout(() => bring(1), FIRST_MS);
    return () => clearTimeout(timer);
  }, [count, staged, from]);
  return staged ? Math.min(count, batches * BATCH) : count;
}
