/** How far the server's clock is ahead of this phone's, in ms. */
let ahead = 0;

/** In Unix seconds, as the server has just said. */
export function noteServerTime(seconds: number): void {
  ahead = seconds * 1000 - Date.now();
}

/**
 * Now, in ms, by the server's clock: whatever ends at a time that the server names ends by this one. A phone's own clock
 * may be hours off.
 */
export const serverTime = () => Date.now() + ahead;
