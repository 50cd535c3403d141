import { AppState } from 'react-native';

export type Activity = 'active' | 'background';

export function activity(): Activity {
  return AppState.currentState === 'active' ? 'active' : 'background';
}

/** Calls the listener on each change, with the new state. Answers the function that ends it. */
export function onActivity(listener: (now: Activity) => void): () => void {
  let before = activity();
  const subscription = AppState.addEventListener('change', () => {
    const now = activity();
    if (now === before) return;
    before = now;
    listener(now);
  });
  return () => subscription.remove();
}
