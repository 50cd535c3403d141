import { createStore } from './store';

/** Counts the presses after which the next tap is kept from everything, if it comes soon. */
export const shieldedTaps = createStore(0);

/**
 * For a button that gives way to something else: the second tap of a double tap then presses nothing in its place. That
 * is covered, and doesn't scroll either; around a menu or sheet, `keepSecondTap` lets lists scroll.
 */
export const shieldNextTap = () => shieldedTaps.set((count) => count + 1);
