import { createContext, useContext, useEffect, useEffectEvent, useSyncExternalStore } from 'react';
import { activity, onActivity } from '#/platform/appState';

/** Whether another page lies over the one around. */
export const CoveredContext = createContext(false);

/** False while another page covers the caller's or the app is away: nothing there may be heard. */
export function useInSight(): boolean {
  const covered = useContext(CoveredContext);
  return useSyncExternalStore(onActivity, activity) === 'active' && !covered;
}

/** Calls `gone` when the caller is out of sight, for what has to end then, such as a recording. */
export function useOutOfSight(gone: () => void): void {
  const inSight = useInSight();
  const leave = useEffectEvent(gone);
  useEffect(() => {
    if (!inSight) leave();
  }, [inSight]);
}
