import { useSyncExternalStore } from 'react';
import { useMicBusy } from '#/lib/voice/micLock';
import { activity, onActivity } from '#/platform/appState';

const isAway = () => activity() !== 'active';

/** Nobody is watching, as in another tab of the browser, or somebody records. */
export function useQuiet(): boolean {
  const away = useSyncExternalStore(onActivity, isAway, () => false);
  const recording = useMicBusy();
  return away || recording;
}
