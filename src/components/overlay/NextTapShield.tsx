import { shieldedTaps } from '#/lib/nextTap';
import { useStore } from '#/lib/store';
import { DoubleTapShield } from './DoubleTapShield';

/** Once, over everything. */
export function NextTapShield() {
  const count = useStore(shieldedTaps);
  return count > 0 && <DoubleTapShield key={count} />;
}
