import { useSyncExternalStore } from 'react';
import { useCovered } from '#/components/overlay/OverlayHost';
import { useMicBusy } from '#/lib/voice/micLock';
import { activity, onActivity } from '#/platform/appState';

const isAway = () => activity() !== 'active';

/** Something lies over the story, such as a sheet or a call; nobody watches, as in another tab; or somebody records. */
export function useQuiet(): boolean {
  const away = useSyncExternalStore(onActivity, isAway, () => false);
  const recording = useMicBusy();
  return useCovered() || away || recording;
}
