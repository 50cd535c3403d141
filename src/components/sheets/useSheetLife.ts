import { useEffect, useEffectEvent, useState } from 'react';
import { useLayerBack } from '#/lib/backLayers';
import { retainOverlay } from '#/lib/overlayCount';
import type { BackPlace } from '#/platform/backStack';
import { useCloseLayer } from '../page/openPages';

interface Life {
  open: boolean;
  onClose?: () => void;
  /** Each starts its animation; what it answers stops it. */
  enter: () => () => void;
  leave: (gone: () => void) => () => void;
  /** The tab bar comes back while the closing animation runs: it is whole once that has ended. */
  uncoversBar?: boolean;
}

/**
 * From opening until the closing animation has ended a sheet is drawn and keeps the tab bar away; the back button
 * it takes only while it is open. Answers whether to draw it, and the place for its `WindowLayer`.
 */
export function useSheetLife({ open, onClose, enter, leave, uncoversBar = false }: Life): {
  drawn: boolean;
  place: BackPlace;
} {
  const [gone, setGone] = useState(!open);
  if (open && gone) setGone(false);
  const drawn = open || !gone;

  const place = useLayerBack(open, () => onClose?.());
  useCloseLayer(open, () => onClose?.());
  const keepsBarAway = open || (drawn && !uncoversBar);
  useEffect(() => (keepsBarAway ? retainOverlay() : undefined), [keepsBarAway]);
  const move = useEffectEvent(() => (open ? enter() : leave(() => setGone(true))));
  useEffect(() => (drawn ? move() : undefined), [open, drawn]);

  return { drawn, place };
}
