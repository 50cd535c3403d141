import type { TouchAnchor } from '#/lib/touchAnchor';
import type { FrameSize } from '#/platform/window';

/** Between a menu and the window's edges. */
const EDGE = 12;
const MAX_WIDTH = 300;
const MIN_HEIGHT = 120;
/** How far the menu reaches beyond the finger, sideways and up or down. */
const BESIDE = 22;
const OVER = 18;

export interface MenuPlace {
  left: number;
  width: number;
  /** Distance of the menu's fixed edge from the window's: its bottom edge when it opens upward, else its top edge. */
  opens: 'up' | 'down';
  edge: number;
  maxHeight: number;
  /** The point of the menu that it grows out of, from its left edge. */
  originX: number;
}

/** Places a menu beside the finger. */
export function placeMenu(
  { x, y }: TouchAnchor,
  { width: windowWidth, height: windowHeight }: FrameSize,
  insets: { top: number; bottom: number },
): MenuPlace {
  const width = Math.min(MAX_WIDTH, windowWidth - 2 * EDGE);
  const wanted = x > windowWidth / 2 ? x - width + BESIDE : x - BESIDE;
  const left = Math.max(EDGE, Math.min(windowWidth - width - EDGE, wanted));
  const place = { left, width, originX: Math.max(0, Math.min(width, x - left)) };
  if (y > windowHeight * 0.55) {
    const edge = Math.max(insets.bottom + EDGE, windowHeight - y - OVER);
    return { ...place, opens: 'up', edge, maxHeight: Math.max(MIN_HEIGHT, y + OVER - insets.top - EDGE) };
  }
  const edge = Math.max(insets.top + EDGE, y - OVER);
  const below = windowHeight - insets.bottom - EDGE - edge;
  return { ...place, opens: 'down', edge, maxHeight: Math.max(MIN_HEIGHT, below) };
}

/** How far below a menu's top edge the finger lies when it opens downward. */
export const MENU_OVER = OVER;
