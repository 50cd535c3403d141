/** What waits, in a line for each person or network. The lines take turns, however long one of them is. */
function createRounds<Item>() {
  const waiting = new Map<string, Item[]>();
  return {
    add(whose: string, item: Item): void {
      const theirs = waiting.get(whose);
      if (theirs) theirs.push(item);
      else waiting.set(whose, [item]);
    },
    next(mayBegin: (whose: string) => boolean = () => true): Item | undefined {
      for (const [whose, theirs] of waiting) {
        if (!mayBegin(whose)) continue;
        const item = theirs.shift();
        waiting.delete(whose);
        if (theirs.length > 0) waiting.set(whose, theirs);
        return item;
      }
      return undefined;
    },
  };
}

/**
 * Lets so many works run at once, and so many of one person or network; the others wait, each in turn. What nobody
 * waits for any more when its turn comes is left out: `signal` says so.
 */
export function createTurns(most: number, mostOfOne = most) {
  const waiting = createRounds<() => void>();
  /** Whose works run. */
  const running: string[] = [];
  const mayBegin = (whose: string) =>
    running.length < most && running.filter((each) => each === whose).length < mostOfOne;

  return async function inTurn<T>(work: () => Promise<T>, whose: string, signal?: AbortSignal): Promise<T> {
    if (mayBegin(whose)) running.push(whose);
    else {
      await new Promise<void>((resolve) => {
        waiting.add(whose, () => {
          running.push(whose);
          resolve();
        });
      });
    }
    try {
      signal?.throwIfAborted();
      return await work();
    } finally {
      running.splice(running.indexOf(whose), 1);
      waiting.next(mayBegin)?.();
    }
  };
}

/**
 * Begins one work at a time, and looks for new callers in between: nobody waits for all that another one has sent.
 * With `rests` there is as much time in between as a work has taken, for what else there is to do.
 */
export function createFairQueue({ rests = false } = {}) {
  const waiting = createRounds<() => void>();
  let isRunning = false;

  function begin(): void {
    const work = waiting.next();
    isRunning = work !== undefined;
    if (!work) return;
    const start = performance.now();
    setImmediate(() => {
      const took = rests ? performance.now() - start : 0;
      if (took < 1) begin();
      else setTimeout(begin, took);
    });
    work();
  }

  return function queue(whose: string, work: () => void): void {
    waiting.add(whose, work);
    if (isRunning) return;
    isRunning = true;
    setImmediate(begin);
  };
}
