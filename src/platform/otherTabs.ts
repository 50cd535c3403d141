/** Answers what tells whether another tab has changed a text of the plain store since it was last asked. A phone has no tabs. */
export function watchOtherTabs(_key: string): () => boolean {
  return () => false;
}

/** What it answers runs `act` in every other tab of the browser. */
export function inOtherTabs(_name: string, _act: () => void): () => void {
  return () => undefined;
}
