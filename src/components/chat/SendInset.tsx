import { useEffect, useRef, type ReactNode } from 'react';
import { Animated, Easing } from 'react-native';
import type { ChatRow } from '#/lib/chat/conversation/types';
import { NATIVE } from '#/platform/motion';
import { useAnimatedValue } from '../motion/useAnimatedValue';
import { useEver } from '../useEver';

export const SEND_INSET = 18;
/** A text stands aside only when it has been on its way for so long. */
const PATIENCE_MS = 3_000;

interface Props {
  row: ChatRow;
  children: ReactNode;
}

/** An own message stands a little aside until the server has it: files at once, texts when it takes long. */
export function SendInset(props: Props) {
  const waiting = props.row.state !== undefined;
  // What the server has already stays where it is: a long list scrolls better without a layer for each row.
  return useEver(waiting) ? <Inset {...props} waiting={waiting} /> : props.children;
}

function Inset({ row, waiting, children }: Props & { waiting: boolean }) {
  const atOnce = row.kind !== 'text';
  const shift = useAnimatedValue(waiting && atOnce ? -SEND_INSET : 0);
  const since = row.created_at * 1000;
  const aside = useRef(waiting);
  useEffect(() => {
    const move = (toValue: number, duration: number) =>
      Animated.timing(shift, {
        toValue,
        duration,
        easing: Easing.out(Easing.cubic),
        useNativeDriver: NATIVE,
      }).start();
    if (!waiting) {
      // A row that never waited stands still when it scrolls into the list.
      if (aside.current) move(0, 280);
      aside.current = false;
      return undefined;
    }
    aside.current = true;
    if (atOnce) {
      move(-SEND_INSET, 160);
      return undefined;
    }
    const timer = setTimeout(() => move(-SEND_INSET, 220), Math.max(0, since + PATIENCE_MS - Date.now()));
    return () => clearTimeout(timer);
  }, [waiting, atOnce, since, shift]);
  return <Animated.View style={{ transform: [{ translateX: shift }] }}>{children}</Animated.View>;
}
