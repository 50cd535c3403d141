/** What the server's clock said, in ms, and when by the one here that nobody sets. */
let told: { time: number; at: number } | null = null;

/** In Unix seconds, as the server has just said. */
export function noteServerTime(seconds: number): void {
  told = { time: seconds * 1000, at: performance.now() };
}

/**
 * Now, in ms, by the server's clock: whatever ends at a time that the server names ends by this one. A phone's own clock
 * may be hours off, and set right at any moment.
 */
export const serverTime = () => (told ? told.time + performance.now() - told.at : Date.now());
