import { createDoubleTap } from '../doubleTap';

const DOUBLE_MS = 320;
const SINGLE_AFTER_MS = 250;

/**
 * Tells a double tap from single ones. A tap with an action of its own (play, open) runs it a moment later, unless a
 * second tap comes first.
 */
export function createTapGate(onDouble: () => void) {
  const isDoubleTap = createDoubleTap(DOUBLE_MS);
  let single: ReturnType<typeof setTimeout> | undefined;
  return {
    /** `at`: as in `createDoubleTap`. */
    tap(action?: () => void, at?: number): void {
      if (isDoubleTap(at)) {
        clearTimeout(single);
        onDouble();
        return;
      }
      if (!action) return;
      clearTimeout(single);
      single = setTimeout(action, SINGLE_AFTER_MS);
    },
    end: () => clearTimeout(single),
  };
}
