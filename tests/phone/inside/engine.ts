/*
 * Supplies timers, microtasks, a scheduler, a clock and a log hook on top of the host's own.
 * Timers of different kinds share one table and one way to be stopped, and their callbacks run
 * through safely, so an error is reported and the others go on. prepareEngine installs the
 * globals, and stopAll ends the timers for good.
 */
import { host } from './host';

// What React Native's C++ puts into the engine, before any script runs.

type Run = (...given: unknown[]) => unknown;

const timers = new Map<number, unknown>();
let lastTimer = 0;
let isOn = true;

/** An error of the app's own code is the test's to tell, and ends nothing else. */
export function safely<T>(run: () => T): T | undefined {
  try {
    return run();
  } catch (error) {
    host.fault(describe(error));
    return undefined;
  }
}

/**
 * Anything can be thrown, so null and plain strings are taken too: null becomes the text "null".
 */
export function describe(error: unknown): string {
  const { message, stack } = (error ?? {}) as Partial<Error>;
  return stack ?? message ?? String(error);
}

export function later(run: () => void, ms = 0): number {
  return start(run, ms, false);
}

function start(run: () => void, ms: number, again: boolean): number {
  // The id isn't the host's, because an interval gets a new host timer for each round while its
  // caller holds on to one id. When the engine is off, the caller still gets an id, but nothing is
  // set.
  const id = (lastTimer += 1);
  if (!isOn) return id;
  const go = () => {
    // The next round is set before run is called, so that an interval can stop itself from within:
    // stop then finds the new timer. Set afterwards, it would go on.
    if (again) timers.set(id, host.setTimeout(go, ms));
    else timers.delete(id);
    safely(run);
  };
  timers.set(id, host.setTimeout(go, ms));
  return id;
}

export const soon = (run: Run): void => void Promise.resolve().then(() => safely(run));

export function stop(id: number): void {
  host.clearTimeout(timers.get(id));
  timers.delete(id);
}

/** Nothing goes on afterwards. */
export function stopAll(): void {
  isOn = false;
  // isOn is already false here, so code that still runs, such as a waiting microtask, can't set
  // new timers.
  for (const id of timers.keys()) stop(id);
}

const LEVELS = { warning: 2, error: 3 };
const FRAME_MS = 16;
const PRIORITIES = { Immediate: 1, UserBlocking: 2, Normal: 3, Low: 4, Idle: 5 };

interface Scheduled {
  cancelled: boolean;
}

/**
 * Priorities make no difference: each task gets a timer of no delay. A task that returns a
 * function has more to do, and that function runs in a further timer. Cancelling is looked at
 * before each part, so it can't break off one that is running.
 */
function schedule(_priority: number, run: (late: boolean) => unknown): Scheduled {
  const task = { cancelled: false };
  const go = (next: (late: boolean) => unknown) =>
    later(() => {
      const rest = task.cancelled ? undefined : next(false);
      if (typeof rest === 'function') go(rest as typeof run);
    });
  go(run);
  return task;
}

export function prepareEngine(): void {
  Error.stackTraceLimit = 50;
  // Node's engine is newer than the phone's.
  for (const missing of ['toSorted', 'toReversed', 'toSpliced', 'with']) {
    Reflect.deleteProperty(Array.prototype, missing);
  }
  Object.assign(globalThis, {
    setTimeout: (run: Run, ms?: number, ...given: unknown[]) => start(() => run(...given), ms ?? 0, false),
    setInterval: (run: Run, ms?: number, ...given: unknown[]) => start(() => run(...given), ms ?? 0, true),
    setImmediate: (run: Run, ...given: unknown[]) => later(() => run(...given)),
    requestAnimationFrame: (run: Run) => later(() => run(host.now()), FRAME_MS),
    requestIdleCallback: (run: Run) => later(() => run({ didTimeout: false, timeRemaining: () => 10 }), 1),
    queueMicrotask: soon,
    atob: host.atob,
    btoa: host.btoa,
    performance: { now: host.now },
    nativePerformanceNow: host.now,
    TextEncoder: class {
      encode = (text = '') => new Uint8Array(host.utf8(text));
    },
    nativeLoggingHook(text: string, level: number) {
      // Errors become faults of the test; warnings, at level 2, are dropped.
      if (level >= LEVELS.error) host.fault(text);
    },
    nativeRuntimeScheduler: {
      ...Object.fromEntries(
        Object.entries(PRIORITIES).map(([name, value]) => [`unstable_${name}Priority`, value]),
      ),
      unstable_scheduleCallback: schedule,
      unstable_cancelCallback: (task: Scheduled) => void (task.cancelled = true),
      unstable_shouldYield: () => false,
      unstable_requestPaint: () => undefined,
      unstable_now: host.now,
      unstable_getCurrentPriorityLevel: () => PRIORITIES.Normal,
    },
    HermesInternal: { hasPromise: () => true },
    RN$Bridgeless: true,
    RN$enableMicrotasksInReact: true,
  });
  // One function clears them all, since their ids come from the same counter.
  for (const name of ['Timeout', 'Interval', 'Immediate'])
    Object.assign(globalThis, { [`clear${name}`]: stop });
  Object.assign(globalThis, { cancelAnimationFrame: stop, cancelIdleCallback: stop });
}
