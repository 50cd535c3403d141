/** What waits, in a line for each person or network. The lines take turns, however long one of them is. */
function createRounds<Item>() {
  const waiting = new Map<string, Item[]>();
  return {
    add(whose: string, item: Item): void {
      const theirs = waiting.get(whose);
      if (theirs) theirs.push(item);
      else waiting.set(whose, [item]);
    },
    next(): Item | undefined {
      const [first] = waiting;
      if (!first) return undefined;
      const [whose, theirs] = first;
      const item = theirs.shift();
      waiting.delete(whose);
      if (theirs.length > 0) waiting.set(whose, theirs);
      return item;
    },
  };
}

/** Lets so many works run at once; the others wait, each person or network in turn. */
export function createTurns(most: number) {
  const waiting = createRounds<() => void>();
  let busy = 0;

  return async function inTurn<T>(work: () => Promise<T>, whose = ''): Promise<T> {
    if (busy < most) busy += 1;
    else await new Promise<void>((resolve) => waiting.add(whose, resolve));
    try {
      return await work();
    } finally {
      const next = waiting.next();
      if (next) next();
      else busy -= 1;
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
