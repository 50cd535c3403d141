/** Answers a function that tells whether another tab has changed this text since its last call. A phone has no tabs. */
export function watchOtherTabs(_key: string): () => boolean {
  return () => false;
}

/** As long as this tab is there, `untilGone` with this name waits in the others. */
export function stay(_page: string): void {}

/** A phone has one page at a time: those of earlier runs are gone. */
export async function untilGone(_page: string): Promise<void> {}

/** Answers a function that runs `act` in every other tab of the browser. */
export function inOtherTabs(_name: string, _act: () => void): () => void {
  return () => undefined;
}
