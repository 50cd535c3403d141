/** Answers what tells whether another tab has changed a text of the plain store since it was last asked. A phone has no tabs. */
export function watchOtherTabs(_key: string): () => boolean {
  return () => false;
}

/** From now on `untilGone` with this name waits in other tabs, for as long as this one is there. */
export function stay(_page: string): void {}

/** A phone has one page at a time: those of earlier runs are gone. */
export async function untilGone(_page: string): Promise<void> {}

/** What it answers runs `act` in every other tab of the browser. */
export function inOtherTabs(_name: string, _act: () => void): () => void {
  return () => undefined;
}
