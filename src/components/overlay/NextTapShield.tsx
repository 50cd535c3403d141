import { createStore, useStore } from '#/lib/store';
import { DoubleTapShield } from './DoubleTapShield';

const presses = createStore(0);

/** For a button that gives way to something else: the second tap of a double tap then presses nothing in its place. */
export const shieldNextTap = () => presses.set((count) => count + 1);

/** Once, over everything. */
export function NextTapShield() {
  const count = useStore(presses);
  return count > 0 && <DoubleTapShield key={count} />;
}
