/** Lets so many works run at once; the others wait, first come first served. */
export function createTurns(most: number) {
  const waiting: (() => void)[] = [];
  let busy = 0;

  return async function inTurn<T>(work: () => Promise<T>): Promise<T> {
    if (busy < most) busy += 1;
    else await new Promise<void>((resolve) => waiting.push(resolve));
    try {
      return await work();
    } finally {
      const next = waiting.shift();
      if (next) next();
      else busy -= 1;
    }
  };
}
