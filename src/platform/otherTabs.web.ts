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
