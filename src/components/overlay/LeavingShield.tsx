import { createStore, useStore } from '#/lib/store';
import { DoubleTapShield } from './DoubleTapShield';

const leavings = createStore(0);

/** For a button that closes what it stands on: the second tap of a double tap then presses nothing in its place. */
export const noteLeaving = () => leavings.set((count) => count + 1);

/** Once, over everything. */
export function LeavingShield() {
  const count = useStore(leavings);
  return count > 0 && <DoubleTapShield key={count} />;
}
