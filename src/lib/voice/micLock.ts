import { stopActivePlayback } from './audio';
import { createStore, useStore } from '../store';

const holders = createStore(0);

/** Silences the app while somebody records. Answers the function that lets go; calling it twice does no harm. */
export function holdMic(): () => void {
  stopActivePlayback();
  holders.set((count) => count + 1);
  let held = true;
  return () => {
    if (!held) return;
    held = false;
    holders.set((count) => count - 1);
  };
}

export function useMicBusy(): boolean {
  return useStore(holders, (count) => count > 0);
}
