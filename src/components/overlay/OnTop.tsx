import { useLayoutEffect, type ReactNode } from 'react';
import { useOverlay, useOverlayId } from './OverlayHost';

/** Draws its children above everything that is up by now. Touches beside them reach what lies beneath. */
export function OnTop({ children }: { children: ReactNode }) {
  const portal = useOverlay();
  const id = useOverlayId();
  useLayoutEffect(() => portal?.show(id, <>{children}</>));
  useLayoutEffect(() => () => portal?.hide(id), [portal, id]);
  return portal ? null : children;
}
