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

export function inOtherTabs(name: string, act: () => void): () => void {
  if (!('BroadcastChannel' in globalThis)) return () => undefined;
  const tabs = new BroadcastChannel(name);
  tabs.onmessage = act;
  return () => tabs.postMessage(null);
}
