import { activity, onActivity } from '#/platform/appState';
import { onceGone } from '#/platform/otherTabs';

/**
 * Like `onceGone`, but a tab that is hidden by then lets the others go first until it is looked at, or for `mostMs`:
 * the tab that is gone may only be loading anew.
 */
export async function onceGoneInSight(
  page: string,
  act: () => Promise<void>,
  mostMs?: number,
): Promise<void> {
  let isHidden = false;
  await onceGone(page, async () => {
    isHidden = activity() !== 'active';
    if (!isHidden) await act();
  });
  if (!isHidden) return;
  await inSight(mostMs);
  await onceGone(page, act);
}

function inSight(mostMs?: number): Promise<void> {
  return new Promise((resolve) => {
    if (activity() === 'active') return resolve();
    const timer = mostMs === undefined ? undefined : setTimeout(end, mostMs);
    const stop = onActivity((now) => now === 'active' && end());
    function end() {
      clearTimeout(timer);
      stop();
      resolve();
    }
  });
}
