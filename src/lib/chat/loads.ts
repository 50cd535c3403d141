export interface Loads<Want> {
  /**
   * Asks for a load; resolves when a load that began after this call has ended. All calls during a load share the next
   * one. `soon`: nobody waits for it, so it keeps its distance from the last one.
   */
  ask(want: Want, soon?: boolean): Promise<void>;
  stop(): void;
}

interface Job<Want> {
  wants: Want[];
  soon: boolean;
  done: Promise<void>;
  finish: () => void;
}

/**
 * One load at a time, however many ask. `load` gets all that was wanted since the last one; it may fail. If it takes
 * longer than `patienceMs`, the next may begin beside it.
 */
export function createLoads<Want = void>(
  load: (wants: Want[]) => Promise<unknown>,
  apartMs: number,
  patienceMs = Infinity,
): Loads<Want> {
  let next: Job<Want> | null = null;
  let running = false;
  let stopped = false;
  let beganAt = -Infinity;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function go(): void {
    if (!next || running || stopped) return;
    clearTimeout(timer);
    const wait = next.soon ? beganAt + apartMs - Date.now() : 0;
    // A clock that was set back must not hold it up.
    if (wait > 0 && wait <= apartMs) {
      timer = setTimeout(go, wait);
      return;
    }
    const job = next;
    next = null;
    running = true;
    beganAt = Date.now();
    void run(job);
  }

  async function run({ wants, finish }: Job<Want>): Promise<void> {
    let isCurrent = true;
    const goOn = () => {
      if (!isCurrent) return;
      isCurrent = false;
      running = false;
      go();
    };
    const patience = patienceMs < Infinity ? setTimeout(goOn, patienceMs) : undefined;
    try {
      await load(wants);
    } catch {
      // `load` itself tells of its failure.
    }
    clearTimeout(patience);
    finish();
    goOn();
  }

  return {
    ask(want, soon = false) {
      next ??= newJob();
      next.wants.push(want);
      next.soon &&= soon;
      const { done } = next;
      if (soon) {
        // Others who ask because of the same news get the same load.
        clearTimeout(timer);
        timer = setTimeout(go);
      } else {
        go();
      }
      return done;
    },
    stop() {
      stopped = true;
      clearTimeout(timer);
      next?.finish();
      next = null;
    },
  };
}

function newJob<Want>(): Job<Want> {
  let finish = () => undefined as void;
  const done = new Promise<void>((resolve) => (finish = resolve));
  return { wants: [], soon: true, done, finish };
}
