import { useEffect, type ReactNode } from 'react';
import { Animated, Easing, StyleSheet } from 'react-native';
import { FLIGHT_MS } from '#/lib/chat/conversation/core';
import type { ChatRow } from '#/lib/chat/conversation/types';
import { useStore, type Readable } from '#/lib/store';
import { NATIVE } from '#/platform/motion';
import { useAnimatedValue } from '../motion/useAnimatedValue';
import { SEND_INSET } from './SendInset';

interface Props {
  flying: Readable<ChatRow[]>;
  render: (row: ChatRow) => ReactNode;
}

/** Below the newest row: what was sent flies up from the composer until its row lands. */
export function FlyingBubbles({ flying, render }: Props) {
  const rows = useStore(flying);
  return rows.map((row) => (
    <Flight key={row._key} aside={row.kind !== 'text'}>
      {render(row)}
    </Flight>
  ));
}

/** A file lands where it stands while it is sent: a little aside. */
function Flight({ aside, children }: { aside: boolean; children: ReactNode }) {
  const way = useAnimatedValue(0);
  useEffect(() => {
    Animated.timing(way, {
      toValue: 1,
      duration: FLIGHT_MS,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: NATIVE,
    }).start();
  }, [way]);
  const opacity = way.interpolate({ inputRange: [0, 0.25, 1], outputRange: [0, 1, 1] });
  const translateY = way.interpolate({ inputRange: [0, 1], outputRange: [46, 0] });
  const scale = way.interpolate({ inputRange: [0, 1], outputRange: [0.86, 1] });
  return (
    <Animated.View
      style={[styles.flight, aside && styles.aside, { opacity, transform: [{ translateY }, { scale }] }]}
    >
      {children}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  flight: { transformOrigin: 'right bottom', pointerEvents: 'none' },
  aside: { right: SEND_INSET },
});
