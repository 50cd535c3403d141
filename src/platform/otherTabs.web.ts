export function watchOtherTabs(key: string): () => boolean {
  let changed = false;
  // No key: all were removed.
  globalThis.addEventListener?.('storage', (event) => (changed ||= event.key === key || event.key === null));
  return () => {
    const since = changed;
    changed = false;
    return since;
  };
}

export function stay(page: string): void {
  const keep = (lock: Lock | null) => lock && new Promise<never>(() => {});
  locks()
    ?.request(lockOf(page), { ifAvailable: true }, keep)
    .catch(() => undefined);
}

/** Never acts in a browser without locks. */
export async function onceGone(page: string, act: () => Promise<void>): Promise<void> {
  await locks()?.request(lockOf(page), act);
}

const lockOf = (page: string) => `kivo.page.${page}`;
const locks = () => (globalThis.navigator as Navigator | undefined)?.locks;

export function inOtherTabs(name: string, act: () => void): () => void {
  if (!('BroadcastChannel' in globalThis)) return () => undefined;
  const tabs = new BroadcastChannel(name);
  tabs.onmessage = act;
  return () => tabs.postMessage(null);
}
