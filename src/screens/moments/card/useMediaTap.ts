import { useEffect, useRef, useState, type RefObject } from 'react';
import type { GestureResponderEvent, View } from 'react-native';
import { useHeartBursts } from '#/components/motion/heartBursts';
import { pointIn } from '#/components/pointIn';
import { createDoubleTap, tappedAt } from '#/lib/doubleTap';

interface Taps {
  /** What is tapped; hearts rise in it. */
  box: RefObject<View | null>;
  onDouble: () => void;
  /** After a single tap, once no second one can follow. */
  onSingle?: () => void;
}

const DOUBLE_TAP_MS = 300;

export function useMediaTap({ box, onDouble, onSingle }: Taps) {
  const hearts = useHeartBursts();
  const [isDoubleTap] = useState(() => createDoubleTap(DOUBLE_TAP_MS));
  const waiting = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(waiting.current), []);

  async function tap(event: GestureResponderEvent) {
    clearTimeout(waiting.current);
    if (!isDoubleTap(tappedAt(event))) {
      waiting.current = setTimeout(() => onSingle?.(), DOUBLE_TAP_MS);
      return;
    }
    onDouble();
    const { x, y } = await pointIn(box.current, event);
    hearts.spawn(x, y);
  }
  return { onPress: (event: GestureResponderEvent) => void tap(event), hearts: hearts.layer };
}
