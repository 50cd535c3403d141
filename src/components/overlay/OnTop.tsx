import { useLayoutEffect, type ReactNode } from 'react';
import { HandBack } from './HandBack';
import { useOverlay, useOverlayId } from './OverlayHost';
import { useHandedBack } from './useHandedBack';

/** Draws its children above everything that opens. Touches beside them reach what lies beneath. */
export function OnTop({ children }: { children: ReactNode }) {
  const portal = useOverlay('floating');
  const id = useOverlayId();
  const handBack = useHandedBack();
  useLayoutEffect(() => portal?.show(id, <HandBack onError={handBack}>{children}</HandBack>));
  useLayoutEffect(() => () => portal?.hide(id), [portal, id]);
  return portal ? null : children;
}
