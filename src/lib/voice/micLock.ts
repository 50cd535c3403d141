import { inOtherTabs } from '#/platform/otherTabs';
import { stopActivePlayback } from './audio';
import { createStore, useStore } from '../store';

const holders = createStore(0);
const onTaken = new Set<() => void>();

/**
 * Silences the app while somebody records or talks in a call. Answers the function that lets go; calling it twice does
 * no harm. `give` is asked to end the recording when a call needs the microphone, or a wall comes before the account.
 */
export function holdMic(give: () => void): () => void {
  stopActivePlayback();
  holders.set((count) => count + 1);
  onTaken.add(give);
  let held = true;
  return () => {
    if (!held) return;
    held = false;
    onTaken.delete(give);
    holders.set((count) => count - 1);
  };
}

/** Ends every recording, in all tabs: a call must not get into one that was already running. */
export function takeMic(): void {
  giveMic();
  giveMicElsewhere();
}

/**
 * Ends the recordings of this tab. What opens over them calls it, as nobody would see that the microphone is on, and
 * what somebody starts to hear.
 */
export function giveMic(): void {
  for (const give of [...onTaken]) give();
}
const giveMicElsewhere = inOtherTabs('kivo.mic', giveMic);

export function useMicBusy(): boolean {
  return useStore(holders, (count) => count > 0);
}
