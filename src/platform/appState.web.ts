import type { Activity } from './appState';

export function activity(): Activity {
  return document.visibilityState === 'hidden' ? 'background' : 'active';
}

/** Leaving the page counts as going to the background: what listeners save then is saved for the next visit. */
export function onActivity(listener: (now: Activity) => void): () => void {
  let before = activity();
  function tell(now: Activity) {
    if (now === before) return;
    before = now;
    listener(now);
  }
  const look = () => tell(activity());
  const leave = () => tell('background');
  document.addEventListener('visibilitychange', look);
  window.addEventListener('pageshow', look);
  window.addEventListener('pagehide', leave);
  return () => {
    document.removeEventListener('visibilitychange', look);
    window.removeEventListener('pageshow', look);
    window.removeEventListener('pagehide', leave);
  };
}
