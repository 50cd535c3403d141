import { isWithin } from '../isWithin';

/** Offsets of an inverted list: 0 is the newest end. */
const NEWEST_END = 30;
const JUMP = { from: 90, to: 45, by: 70 };
const OWN_SCROLL_MS = 900;
const HAND_MS = 200;

export type ScrollGuard = ReturnType<typeof createScrollGuard>;

/**
 * Keeps the place in a list of messages: when the rows' heights change and the list jumps to its newest end by itself,
 * `scrollTo` puts it back. Every scroll that the screen makes itself is announced by `own` first.
 */
export function createScrollGuard(
  scrollTo: (offset: number) => void,
  onRepair?: (from: number, to: number) => void,
) {
  let offset = 0;
  let isDragged = false;
  let isFlung = false;
  let ownUntil = -Infinity;
  let handAt = -Infinity;

  const isByHand = () => isDragged || isFlung || isWithin(HAND_MS, handAt);

  return {
    offset: () => offset,
    isAtNewest: () => offset < NEWEST_END,
    /** Whether the user scrolls: with a finger on the list, in a fling, or a moment after. */
    isByHand,
    own(ms = 0) {
      ownUntil = Date.now() + ms + OWN_SCROLL_MS;
    },
    /** A browser tells of neither drags nor flings: a wheel turn, a touch or a key stands for them. */
    touched() {
      handAt = Date.now();
    },
    drag(on: boolean) {
      isDragged = on;
      handAt = Date.now();
    },
    fling(on: boolean) {
      isFlung = on;
      handAt = Date.now();
    },
    /** Answers false for a jump, which is undone: the new offset counts for nothing. */
    moved(to: number): boolean {
      const jumps = offset > JUMP.from && to < JUMP.to && offset - to > JUMP.by;
      if (jumps && !isByHand() && Date.now() > ownUntil) {
        onRepair?.(offset, to);
        scrollTo(offset);
        return false;
      }
      // A flick goes on until it rests.
      if (isByHand()) handAt = Date.now();
      offset = to;
      return true;
    },
  };
}
