import { useLayoutEffect, type ReactNode } from 'react';
import { useOverlayId, useTopOverlay } from './OverlayHost';

/** Draws its children above everything that opens. Touches beside them reach what lies beneath. */
export function OnTop({ children }: { children: ReactNode }) {
  const portal = useTopOverlay();
  const id = useOverlayId();
  useLayoutEffect(() => portal?.show(id, <>{children}</>));
  useLayoutEffect(() => () => portal?.hide(id), [portal, id]);
  return portal ? null : children;
}
