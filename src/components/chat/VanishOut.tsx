import { useLayoutEffect, useRef, type ReactNode } from 'react';
import { Animated, Easing, StyleSheet } from 'react-native';
import { NATIVE } from '#/platform/motion';
import { useAnimatedValue } from '../motion/useAnimatedValue';

interface Props {
  /** The row goes: `VANISH_TOTAL_MS` later it is gone. */
  active: boolean;
  mine: boolean;
  children: ReactNode;
}

const UNMEASURED = 44;

/** Slides a message out to its side while the others close up. */
export function VanishOut({ active, mine, children }: Props) {
  const height = useRef(UNMEASURED);
  const gone = useAnimatedValue(0);
  const room = useAnimatedValue(UNMEASURED);

  useLayoutEffect(() => {
    if (!active) return undefined;
    room.setValue(height.current);
    const run = Animated.parallel([
      Animated.timing(gone, {
        toValue: 1,
        duration: 240,
        easing: Easing.in(Easing.cubic),
        useNativeDriver: NATIVE,
      }),
      Animated.timing(room, {
        toValue: 0,
        delay: 210,
        duration: 220,
        easing: Easing.out(Easing.cubic),
        useNativeDriver: false,
      }),
    ]);
    run.start();
    return () => {
      run.stop();
      // The server refused: the row is back.
      gone.setValue(0);
    };
  }, [active, gone, room]);

  const opacity = gone.interpolate({ inputRange: [0, 0.6, 1], outputRange: [1, 0.35, 0] });
  const translateX = gone.interpolate({ inputRange: [0, 1], outputRange: [0, mine ? 90 : -90] });
  const scale = gone.interpolate({ inputRange: [0, 1], outputRange: [1, 0.82] });
  return (
    <Animated.View
      onLayout={({ nativeEvent }) => {
        if (!active) height.current = nativeEvent.layout.height || UNMEASURED;
      }}
      style={active && [styles.closing, { height: room }]}
    >
      <Animated.View
        style={[mine ? styles.right : styles.left, { opacity, transform: [{ translateX }, { scale }] }]}
      >
        {children}
      </Animated.View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  closing: { overflow: 'hidden' },
  right: { transformOrigin: 'right center' },
  left: { transformOrigin: 'left center' },
});
