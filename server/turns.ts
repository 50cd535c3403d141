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

/** In milliseconds: others hardly notice a work that takes no longer. */
const LONG = 10;
/** One after the other, even these are noticed. */
const SHORT = 2;
/**
 * With `rests` a queue waits this many times as long as its last work took. Others need that much: a file that is being
 * sent to somebody goes out in several short steps, with waits between.
 */
const REST = 3;

/** In milliseconds: who asked so recently will ask again. */
const AROUND = 1000;

/** In milliseconds: as long as several phones of a large account start, and after how much quiet that may begin anew. */
const START = 2000;
const QUIET = 5000;
/** Whoever takes no more than this part of the time may go on for ever. */
const SHARE = 0.1;

/** Answers what else there is to do, if others may come in between. */
type Work = () => void | Work;

export type FairQueue = ReturnType<typeof createFairQueue>;

/**
 * Begins one work at a time, and looks for new callers in between: nobody waits for all that another one has sent.
 * After a long work its caller's next one waits for about as long as it took; for longer, and after shorter ones, too, if
 * that goes on while others ask. With `rests` everybody's does, after any work, and for longer: for what else there is
 * to do.
 */
export function createFairQueue({ rests = false, mostAtOnce = START } = {}) {
  const waiting = createRounds<{ whose: string; work: Work }>();
  const resting = new Set<string>();
  /** How long the works of those took who had such of late that others notice. */
  const spent = new Map<string, { time: number; at: number }>();
  let isRunning = false;
  let last = '';
  /** When somebody else than before had their turn. */
  let changedAt = -Infinity;

  function begin(): void {
    const next = waiting.next((whose) => !resting.has(whose));
    isRunning = next !== undefined;
    if (next) run(next.whose, next.work);
  }

  function run(whose: string, work: Work): void {
    let further: Work | void;
    const goOn = () => (further ? setImmediate(run, whose, further) : begin());
    const start = performance.now();
    if (whose !== last) [last, changedAt] = [whose, start];
    setImmediate(() => {
      const took = performance.now() - start;
      if (rests && took >= 1) return void setTimeout(goOn, took * REST);
      if (took > SHORT) {
        const isTooMuch = spend(whose, took) > mostAtOnce && start - changedAt < AROUND;
        if (isTooMuch) rest(whose, took * REST);
        else if (took > LONG) rest(whose, took - LONG);
      }
      goOn();
    });
    further = work();
  }

  function spend(whose: string, took: number): number {
    const at = performance.now();
    const before = spent.get(whose) ?? { time: 0, at };
    const now = { time: Math.max(0, before.time - (at - before.at) * SHARE) + took, at };
    spent.set(whose, now);
    setTimeout(() => spent.get(whose) === now && spent.delete(whose), QUIET).unref();
    return now.time;
  }

  function rest(whose: string, time: number): void {
    resting.add(whose);
    setTimeout(() => {
      resting.delete(whose);
      if (!isRunning) begin();
    }, time);
  }

  return function queue(whose: string, work: Work): void {
    waiting.add(whose, { whose, work });
    if (isRunning) return;
    isRunning = true;
    setImmediate(begin);
  };
}
