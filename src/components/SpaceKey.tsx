import { useEffect, useEffectEvent } from 'react';
import { onSpace } from '#/platform/keys';
import { useCovered } from './overlay/OverlayHost';

/** Drawn beside what plays by itself: Space holds it and lets it go on, unless something lies over it. */
export function SpaceKey({ onPress }: { onPress: () => void }) {
  const covered = useCovered();
  const press = useEffectEvent(onPress);
  useEffect(() => (covered ? undefined : onSpace(() => press())), [covered]);
  return null;
}
