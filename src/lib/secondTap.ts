import { activity } from '#/platform/appState';
import type { TouchStart } from '#/platform/touchStarts';
import { isWithin } from './isWithin';

/** Phones count 300 ms between two taps, and each takes a moment itself. */
const DOUBLE_TAP_MS = 400;
/** What goes slides away first, and people need half a second more to see it and to hold back the finger. */
const LATE_MS = 750;
/** The second tap of a double tap comes no further from the first. */
export const REACH = 50;

let last: TouchStart | null = null;
let first: TouchStart | null = null;
let closedAt = 0;
let goneAt = 0;
const noteClosed = () => void (closedAt = Date.now());
const noteGone = () => void (goneAt = Date.now());

/**
 * After a tap beside a menu or sheet: the second tap of a double tap presses nothing beneath, but a stroke that begins
 * there scrolls at once.
 */
export function keepSecondTap(): void {
  first = last;
  noteClosed();
  // Drawing what lies beneath may take a slow phone a while.
  setTimeout(noteClosed, 0);
}

/** What lay over the page has gone by itself: for a moment a tap was aimed at that, and presses nothing beneath either. */
export function keepLateTaps(): void {
  noteGone();
  // A slow phone takes a while to show what lies beneath. Out of sight the next frame comes only when the user is back.
  if (activity() === 'active') requestAnimationFrame(() => setTimeout(noteGone, 0));
}

/** Hears of every touch as it comes, and answers whether it is such a second or late one. */
export function isUnmeant(touch: TouchStart): boolean {
  last = touch;
  if (isWithin(LATE_MS, goneAt)) return true;
  if (!first || Math.abs(touch.x - first.x) >= REACH || Math.abs(touch.y - first.y) >= REACH) return false;
  // A busy phone hears late of a tap, or closes the menu late: whoever taps on until then means the menu.
  return touch.at - first.at <= DOUBLE_TAP_MS || isWithin(DOUBLE_TAP_MS, closedAt);
}
