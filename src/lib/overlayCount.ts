import { useEffect, useEffectEvent } from 'react';
import { createBus, createStore, useStore } from './store';

const held = createStore(0);
const closing = createBus();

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

/** The user is led elsewhere: what opens there must not lie under the sheets and questions that are up. */
export const closeOverlays = closing.emit;

export function useCloseWithOthers(open: boolean, close: () => void): void {
  const closed = useEffectEvent(close);
  useEffect(() => (open ? closing.on(() => closed()) : undefined), [open]);
}

export function useOverlayOpen(): boolean {
  return useStore(held, (count) => count > 0);
}
