/** Points on the screen, and how many times as large. */
export interface Nudge {
  x?: number;
  y?: number;
  factor?: number;
}

/** Points that a key moves it by. */
const STEP = 8;
const GROWTH = 1.1;

/** Keys for what is dragged and pinched otherwise, to be `answering`: arrows move it, + and − scale it. */
export function nudgeKeys(nudge: (by: Nudge) => void): Record<string, () => void> {
  const grow = () => nudge({ factor: GROWTH });
  return {
    ArrowLeft: () => nudge({ x: -STEP }),
    ArrowRight: () => nudge({ x: STEP }),
    ArrowUp: () => nudge({ y: -STEP }),
    ArrowDown: () => nudge({ y: STEP }),
    '+': grow,
    // On many keyboards the same key without Shift.
    '=': grow,
    '-': () => nudge({ factor: 1 / GROWTH }),
  };
}
