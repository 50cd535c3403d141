import { onFollowChange } from '#/lib/followStore';
import { activity, onActivity } from '#/platform/appState';

const EVERY_MS = 5_000;
const AFTER_FOLLOW_MS = 250;

/** Runs every five seconds while the app is in sight, and shortly after somebody was followed or unfollowed here. */
export function keepFresh(run: () => unknown): () => void {
  let ticking: ReturnType<typeof setInterval> | undefined;
  let soon: ReturnType<typeof setTimeout> | undefined;

  function tick() {
    clearInterval(ticking);
    ticking = activity() === 'active' ? setInterval(run, EVERY_MS) : undefined;
  }
  tick();
  const stopWatching = onActivity((now) => {
    tick();
    if (now === 'active') run();
  });
  const stopHearing = onFollowChange(() => {
    clearTimeout(soon);
    soon = setTimeout(run, AFTER_FOLLOW_MS);
  });
  return () => {
    clearInterval(ticking);
    clearTimeout(soon);
    stopWatching();
    stopHearing();
  };
}
