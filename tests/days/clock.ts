/** One callback that waits for its moment. Kept in a heap by moment, and by age where moments are the same. */
interface Timer {
  at: number;
  age: number;
  /** null once it is cleared. */
  call: (() => void) | null;
  /** Of an interval, in ms. */
  every: number;
  unref(): Timer;
  ref(): Timer;
}

export type Clock = ReturnType<typeof createClock>;
/** The clocks and timers of one program. When that ends, none of its timers goes off any more. */
export type OwnTime = ReturnType<Clock['own']>;

/** Time that passes only when it is told to: whatever waits for it happens in one order, on any machine. */
export function createClock(start: number) {
  let now = start;
  let age = 0;
  let rounds = 0;
  const heap: Timer[] = [];

  function add(timer: Timer): void {
    let place = heap.length;
    heap.push(timer);
    while (place > 0) {
      const above = (place - 1) >> 1;
      if (!isBefore(timer, heap[above]!)) break;
      heap[place] = heap[above]!;
      place = above;
    }
    heap[place] = timer;
  }

  function takeFirst(): Timer {
    const first = heap[0]!;
    const last = heap.pop()!;
    if (heap.length === 0) return first;
    let place = 0;
    for (;;) {
      let below = place * 2 + 1;
      if (below >= heap.length) break;
      if (below + 1 < heap.length && isBefore(heap[below + 1]!, heap[below]!)) below += 1;
      if (!isBefore(heap[below]!, last)) break;
      heap[place] = heap[below]!;
      place = below;
    }
    heap[place] = last;
    return first;
  }

  function wait(call: () => void, ms: unknown, every: boolean): Timer {
    const delay = Math.max(Number(ms) || 0, 1);
    const timer: Timer = {
      at: now + delay,
      age: (age += 1),
      call,
      every: every ? delay : 0,
      unref: () => timer,
      ref: () => timer,
    };
    add(timer);
    return timer;
  }

  /** One round of Node's own loop ends all that waits for nothing else. */
  async function settled(): Promise<void> {
    for (rounds = Math.max(rounds, 1); rounds > 0; rounds -= 1) {
      await new Promise((resolve) => setImmediate(resolve));
    }
  }

  return {
    now: () => now,
    /** What has just begun takes so many rounds of Node's own loop. */
    allowRounds: (count: number) => void (rounds = count + 1),

    /** `ahead`: how far this program's idea of the time is off, in ms. */
    own(ahead = 0) {
      let isOver = false;
      const guard =
        (call: (...args: unknown[]) => void, args: unknown[]): (() => void) =>
        () =>
          isOver ? undefined : call(...args);
      const clear = (timer?: Timer) => {
        if (timer) timer.call = null;
      };
      class OwnDate extends Date {
        constructor(...given: []) {
          super(...(given.length > 0 ? given : ([now + ahead] as unknown as [])));
        }
        static override now = () => now + ahead;
      }
      return {
        Date: OwnDate as DateConstructor,
        setTimeout: (call: () => void, ms?: number, ...args: unknown[]) => wait(guard(call, args), ms, false),
        setInterval: (call: () => void, ms?: number, ...args: unknown[]) => wait(guard(call, args), ms, true),
        setImmediate: (call: () => void, ...args: unknown[]) => wait(guard(call, args), 0, false),
        clearTimeout: clear,
        clearInterval: clear,
        clearImmediate: clear,
        end: () => void (isOver = true),
      };
    },

    /** Lets so much time pass; all that a callback sets going without waiting is done before the next one. */
    async pass(ms: number): Promise<void> {
      const until = now + ms;
      await settled();
      while (heap.length > 0 && heap[0]!.at <= until) {
        const timer = takeFirst();
        if (!timer.call) continue;
        now = Math.max(now, timer.at);
        const { call } = timer;
        if (timer.every > 0) add(Object.assign(timer, { at: now + timer.every, age: (age += 1) }));
        else timer.call = null;
        call();
        await settled();
      }
      now = until;
    },
  };
}

function isBefore(one: Timer, other: Timer): boolean {
  return one.at < other.at || (one.at === other.at && one.age < other.age);
}
