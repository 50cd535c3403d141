import { createStore } from '../store';

const open = createStore(0);

/** Something is open on a post of a list, until the returned function is called: it would go with the post's card. */
export function noteOpenOnPost(): () => void {
  open.set((count) => count + 1);
  return () => open.set((count) => count - 1);
}

export const isOpenOnPost = () => open.get() > 0;
export const onOpenOnPost = open.subscribe;
