import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';

let holds = 0;

/** The screen stays on until the answered function is called: a phone that falls asleep pauses what the app does. */
export function keepAwake(): () => void {
  holds += 1;
  const name = `hold ${holds}`;
  // A browser may refuse, and then sleeps when it always does.
  const asked = activateKeepAwakeAsync(name).catch(() => undefined);
  return () => void asked.then(() => deactivateKeepAwake(name)).catch(() => undefined);
}
