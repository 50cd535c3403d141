import { createBus } from './store';

const unanswered = createBus();
const back = createBus();

/** A call got no answer, not even a refusal. Whoever holds a line to the server looks whether it is still there. */
export const onUnanswered = unanswered.on;
export const emitUnanswered = unanswered.emit;

/** The server answers again after it couldn't be reached: whoever failed to ask it something may try again. */
export const onServerBack = back.on;
export const emitServerBack = back.emit;

/**
 * Loads now and, as long as that fails, again whenever the server is back. `load` passes its failure on. Answers the
 * function that gives it up.
 */
export function loadSurely(load: () => Promise<unknown>): () => void {
  let stop = () => {};
  let isOver = false;
  const run = () => {
    stop();
    load().catch(() => {
      if (!isOver) stop = onServerBack(run);
    });
  };
  run();
  return () => {
    isOver = true;
    stop();
  };
}
