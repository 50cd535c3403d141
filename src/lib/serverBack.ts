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

/**
 * Loads now and, as long as that fails, again whenever the server is back. `load` passes its failure on. Answers the
 * function that gives it up: after that neither `take` gets the answer, nor `miss` the failure of a try.
 */
export function loadSurely<Answer>(
  load: () => Promise<Answer>,
  take: (answer: Answer) => void = () => {},
  miss: (failure: unknown) => void = () => {},
): () => void {
  let stop = () => {};
  let isOver = false;
  async function run() {
    stop();
    try {
      const answer = await load();
      if (!isOver) take(answer);
    } catch (failure) {
      if (isOver) return;
      stop = onServerBack(() => void run());
      miss(failure);
    }
  }
  void run();
  return () => {
    isOver = true;
    stop();
  };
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
