/** Answers a function that tells whether another tab has changed this text since its last call. A phone has no tabs. */
export function watchOtherTabs(_key: string): () => boolean {
  return () => false;
}

/** As long as this tab is there, `onceGone` with this name waits in the others. */
export function stay(_page: string): void {}

/** Acts once that tab is gone, in one tab after the other. A phone has one page at a time: earlier ones are gone. */
export async function onceGone(_page: string, act: () => Promise<void>): Promise<void> {
  await act();
}

/** Answers a function that runs `act` in every other tab of the browser. */
export function inOtherTabs(_name: string, _act: () => void): () => void {
  return () => undefined;
}
