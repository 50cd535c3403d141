import { createStore } from '../store';

const open = createStore(0);

/** Something is open on a post of a list, until the returned function is called: it would go with the post's card. */
export function noteOpenOnPost(): () => void {
  open.set((count) => count + 1);
  return () => open.set((count) => count - 1);
}

export const isOpenOnPost = () => open.get() > 0;
export const onOpenOnPost = open.subscribe;

/** Settles once that has closed; null: nothing is open. */
export function whenNothingIsOpen(): Promise<void> | null {
  if (!isOpenOnPost()) return null;
  return new Promise((go) => {
    const stop = open.subscribe(() => {
      if (isOpenOnPost()) return;
      stop();
      go();
    });
  });
}
