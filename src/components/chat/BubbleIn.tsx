import { useEffect, useState, type ReactNode } from 'react';
import { Animated, Easing, StyleSheet } from 'react-native';
import type { ChatRow } from '#/lib/chat/conversation/types';
import { isWithin } from '#/lib/isWithin';
import { NATIVE } from '#/platform/motion';
import { useAnimatedValue } from '../motion/useAnimatedValue';

/** A row that is first drawn so long after its message came was in the list before: it stands still. */
const FRESH_MS = 600;
const RISE_MS = 240;

/** A message's way into the list, once: where its bubble flew, or where it was there before, nothing moves. */
export function BubbleIn({ row, mine, children }: { row: ChatRow; mine: boolean; children: ReactNode }) {
  const [comes] = useState(() => isFresh(row));
  const there = useAnimatedValue(comes ? 0.55 : 1);
  useEffect(() => {
    if (!comes) return undefined;
    const run = Animated.timing(there, {
      toValue: 1,
      duration: RISE_MS,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: NATIVE,
    });
    run.start();
    return () => {
      run.stop();
      there.setValue(1);
    };
  }, [comes, there]);
  if (!comes) return children;
  const opacity = there.interpolate({ inputRange: [0, 0.45, 1], outputRange: [0, 1, 1] });
  const translateY = there.interpolate({ inputRange: [0, 1], outputRange: [10, 0] });
  const scale = there.interpolate({ inputRange: [0, 1], outputRange: [0.9, 1] });
  return (
    <Animated.View
      style={[mine ? styles.mine : styles.others, { opacity, transform: [{ translateY }, { scale }] }]}
    >
      {children}
    </Animated.View>
  );
}

function isFresh({ arrivedAt, flownAt, state, created_at }: ChatRow): boolean {
  if (flownAt) return false;
  const at = arrivedAt ?? (state === 'sending' ? created_at * 1000 : 0);
  return isWithin(FRESH_MS, at);
}

const styles = StyleSheet.create({
  mine: { transformOrigin: 'right bottom' },
  others: { transformOrigin: 'left bottom' },
});
