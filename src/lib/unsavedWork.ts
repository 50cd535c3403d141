import { createBus } from './store';

/** The last call or piece of unsaved work is over. */
const freed = createBus();
let inCall = false;
let holds = 0;
let making = 0;

/** Whether something would be lost if the screens were built anew now. */
export const isBusy = () => inCall || holds > 0;

/** Set while a call rings or runs. */
export function setUpdateCallHold(hold: boolean): void {
  inCall = hold;
  if (!isBusy()) freed.emit();
}

/** Keeps updates from being started while unsaved work is in memory, until the answer is called. */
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

/** The same for what is being made on a page, which another account's app would take as well. */
export function holdPage(): () => void {
  const allowUpdates = holdUpdates();
  let isHeld = true;
  making += 1;
  return () => {
    if (isHeld) making -= 1;
    isHeld = false;
    allowUpdates();
  };
}

export const isMaking = () => making > 0;

/** For whatever would throw away a recording or a call by building the screens anew. */
export function whenNothingIsHeld(): Promise<void> {
  if (!isBusy()) return Promise.resolve();
  return new Promise((go) => {
    const stop = freed.on(() => {
      stop();
      go();
    });
  });
}
