import { createBus } from './store';

const unanswered = createBus();
const back = createBus();

/**
 * A call got no answer from the server, not even a refusal; a gateway may have said so. The long poll then looks
 * whether the server is still there.
 */
export const onUnanswered = unanswered.on;
export const emitUnanswered = unanswered.emit;

/** The server answers again after it couldn't be reached: whoever failed to ask it something may try again. */
export const onServerBack = back.on;
export const emitServerBack = back.emit;

/** Something that is loaded again and again, and changes meanwhile. */
export interface Loader {
  /** Loads now and, as long as that fails, again whenever the server is back. Settles after the first try. */
  load(): Promise<void>;
  /** It is different now: an answer that is on its way may be older, and is asked for anew. */
  changed(): void;
  /** Neither `take` gets an answer that is on its way, nor `miss` a failure. */
  stop(): void;
}

/** `take` gets the answers, but none that was asked for before one that it has. `load` passes its failure on. */
export function createLoader<Answer>(
  load: () => Promise<Answer>,
  take: (answer: Answer) => void,
  miss: (failure: unknown) => void = () => {},
): Loader {
  /** Loads are counted. */
  let begun = 0;
  /** The last one whose answer isn't waited for any more, nor those before it. */
  let over = 0;
  let stopWaiting = () => {};
  async function run() {
    stopWaiting();
    begun += 1;
    const mine = begun;
    try {
      const answer = await load();
      if (mine <= over) return;
      take(answer);
      over = Math.max(over, mine);
    } catch (failure) {
      // A newer one is on its way, or has failed itself.
      if (mine <= over || mine < begun) return;
      stopWaiting = onServerBack(() => void run());
      miss(failure);
    }
  }
  function stop() {
    over = begun;
    stopWaiting();
  }
  return {
    load: run,
    changed() {
      if (begun === over) return;
      stop();
      void run();
    },
    stop,
  };
}

/** Loads once, as a `Loader` does. Answers the function that gives it up. */
export function loadSurely<Answer>(...how: Parameters<typeof createLoader<Answer>>): () => void {
  const { load, stop } = createLoader(...how);
  void load();
  return stop;
}

const AGAIN_MS = [2_000, 6_000, 18_000];

/**
 * For a picture or video that didn't come: `again` is called once, after a while or when the server is back. The first
 * try is number 0, and after a few in a row only the server counts. Answers the function that gives it up.
 */
export function tryLater(tries: number, again: () => void): () => void {
  function stop() {
    clearTimeout(timer);
    stopBack();
  }
  function act() {
    stop();
    again();
  }
  const wait = AGAIN_MS[tries];
  const timer = wait === undefined ? undefined : setTimeout(act, wait);
  const stopBack = onServerBack(act);
  return stop;
}
