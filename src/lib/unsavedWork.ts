import { isWithin } from './isWithin';
import { createBus } from './store';

/** The last call or piece of unsaved work is over. */
const freed = createBus();
let inCall = false;
let holds = 0;
let making = 0;
let composing = 0;
let shared = 0;

/** Whether something would be lost if the screens were built anew now. */
export const isBusy = () => inCall || holds > 0;

/** Set while a call rings or runs. */
export function setUpdateCallHold(hold: boolean): void {
  inCall = hold;
  if (!isBusy()) freed.emit();
}

/** Keeps updates from being started while unsaved work is in memory, until the returned function is called. */
export function holdUpdates(): () => void {
  let isHeld = true;
  holds += 1;
  return () => {
    if (!isHeld) return;
    isHeld = false;
    holds -= 1;
    if (!isBusy()) freed.emit();
  };
}

/**
 * The same for what is being made on a page: changing to another account would lose it, too. In the composer of a new
 * voice, Moment or story, so would the next composer that opens.
 */
export function holdPage(inComposer = false): () => void {
  const allowUpdates = holdUpdates();
  let isHeld = true;
  making += 1;
  composing += Number(inComposer);
  return () => {
    if (isHeld) {
      making -= 1;
      composing -= Number(inComposer);
    }
    isHeld = false;
    allowUpdates();
  };
}

/** What a page holds has been shared, and goes on without it, until the returned function is called. */
export function notePageShared(): () => void {
  shared += 1;
  return () => void (shared -= 1);
}

export const isMaking = () => making > shared;
export const isComposing = () => composing > 0;
export const isInCall = () => inCall;

const drafts = new Set<() => boolean>();
/**
 * Adds a look for typed words that are in memory only, until the returned function is called. Loading the app anew
 * would lose them, building its screens anew wouldn't.
 */
export function watchDrafts(areThere: () => boolean): () => void {
  drafts.add(areThere);
  return () => void drafts.delete(areThere);
}
export const areDraftsLeft = () => [...drafts].some((areThere) => areThere());

const AWAITED_MS = 86_400_000;
/** Whether somebody may still come back to words of a page that they were led away from at this moment, in ms. */
export const isAwaited = (leftAt: number) => isWithin(AWAITED_MS, leftAt);

/** Settles when the screens can be built anew without throwing away a recording or a call. */
export function whenNothingIsHeld(): Promise<void> {
  if (!isBusy()) return Promise.resolve();
  return new Promise((go) => {
    const stop = freed.on(() => {
      stop();
      go();
    });
  });
}
