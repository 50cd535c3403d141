import { createStore, type Readable } from '../store';

/** Often enough for no second to be skipped. */
const TICK_MS = 250;

export interface CallClock {
  seconds: Readable<number>;
  /** Counts from now on; later starts change nothing. */
  start(): void;
  /** Answers the whole seconds since the start. */
  stop(): number;
}

/** Counts by the time that has passed: the timers of a hidden page run late. */
export function createCallClock(): CallClock {
  const seconds = createStore(0);
  let since: number | null = null;
  let timer: ReturnType<typeof setInterval> | undefined;
  const read = () => {
    if (since !== null) seconds.set(Math.floor((performance.now() - since) / 1000));
  };
  return {
    seconds,
    start() {
      if (since !== null) return;
      since = performance.now();
      timer = setInterval(read, TICK_MS);
    },
    stop() {
      clearInterval(timer);
      read();
      return seconds.get();
    },
  };
}

/** 65 seconds read 01:05, and a hundred minutes 100:05. */
export function clockOf(seconds: number): string {
  const two = (part: number) => String(part).padStart(2, '0');
  return `${two(Math.floor(seconds / 60))}:${two(seconds % 60)}`;
}
