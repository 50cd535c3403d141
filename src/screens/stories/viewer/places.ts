/** Below the top inset. */
export const BARS_TOP = 10;
export const HEADER_TOP = 22;
/** From the sides of the screen. */
export const SIDE = 14;
