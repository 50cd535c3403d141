import { onActivity } from './appState';
import { keepAwake } from './awake';

/** For whoever speaks to a browser: a phone that locks its screen may take the microphone from the page. */
export function stayAwake(): () => void {
  let letGo = keepAwake();
  // A browser forgets it when the page is left.
  const stopFollowing = onActivity((now) => {
    if (now !== 'active') return;
    letGo();
    letGo = keepAwake();
  });
  return () => {
    stopFollowing();
    letGo();
  };
}
