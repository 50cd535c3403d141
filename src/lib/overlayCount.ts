import { createStore, useStore } from './store';

const held = createStore(0);

/** Says that a sheet or dialog is up, until the answer is called. The tab bar stays away meanwhile. */
export function retainOverlay(): () => void {
  let holds = true;
  held.set((count) => count + 1);
  return () => {
    if (!holds) return;
    holds = false;
    held.set((count) => count - 1);
  };
}

export function useOverlayOpen(): boolean {
  return useStore(held, (count) => count > 0);
}
