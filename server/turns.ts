/**
 * Lets so many works run at once; the others wait. Whoever has much to do waits for their own: each in turn has one
 * work begun, first come first served.
 */
export function createTurns(most: number) {
  const waiting = new Map<string, (() => void)[]>();
  let busy = 0;

  return async function inTurn<T>(work: () => Promise<T>, whose = ''): Promise<T> {
    if (busy < most) busy += 1;
    else {
      await new Promise<void>((resolve) => {
        const theirs = waiting.get(whose);
        if (theirs) theirs.push(resolve);
        else waiting.set(whose, [resolve]);
      });
    }
    try {
      return await work();
    } finally {
      const next = takeNext();
      if (next) next();
      else busy -= 1;
    }
  };

  function takeNext(): (() => void) | undefined {
    for (const [whose, theirs] of waiting) {
      const next = theirs.shift();
      waiting.delete(whose);
      if (theirs.length > 0) waiting.set(whose, theirs);
      return next;
    }
    return undefined;
  }
}
