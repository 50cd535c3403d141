import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';

let holds = 0;
/** Names that Android failed to let go of, having no window then. As long as it holds one, no new window stays on. */
const kept = new Set<string>();

/** The screen stays on until the answered function is called: a phone that falls asleep pauses what the app does. */
export function keepAwake(): () => void {
  holds += 1;
  const name = `hold ${holds}`;
  // A browser may refuse, and then sleeps when it always does.
  const asked = hold(name).then(
    () => true,
    () => false,
  );
  let isOver = false;
  return () => {
    if (isOver) return;
    isOver = true;
    void asked.then((isHeld) => (isHeld ? letGo(name) : undefined));
  };
}

async function hold(name: string): Promise<void> {
  await Promise.all([...kept].map(letGo));
  await activateKeepAwakeAsync(name);
}

async function letGo(name: string): Promise<void> {
  try {
    await deactivateKeepAwake(name);
    kept.delete(name);
  } catch {
    kept.add(name);
  }
}
