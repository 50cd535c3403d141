import { createContext, useContext, useMemo, type ReactNode } from 'react';
import { StyleSheet, Text } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  Easing,
  interpolate,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
  type SharedValue,
} from 'react-native-reanimated';
import { useChatColors } from './colors';

const FURTHEST = 70;
const STRETCH = 55;
const BACK = { duration: 240, easing: Easing.out(Easing.cubic) };

const RevealContext = createContext<SharedValue<number> | null>(null);

/** Around a list of messages: a swipe to the left draws all rows aside and shows the time of each. */
export function RevealArea({ children }: { children: ReactNode }) {
  const shift = useSharedValue(0);
  const swipe = useMemo(
    () =>
      Gesture.Pan()
        .activeOffsetX([-10, Number.MAX_SAFE_INTEGER])
        .failOffsetY([-14, 14])
        .onUpdate(({ translationX }) => {
          shift.set(-FURTHEST * (1 - Math.exp(-Math.max(0, -translationX) / STRETCH)));
        })
        .onFinalize(() => {
          shift.set(withTiming(0, BACK));
        }),
    [shift],
  );
  return (
    <RevealContext value={shift}>
      <GestureDetector gesture={swipe} touchAction="pan-y">
        <Animated.View style={styles.area}>{children}</Animated.View>
      </GestureDetector>
    </RevealContext>
  );
}

/** A row that moves aside, and the time that it uncovers. */
export function Revealed({ time, children }: { time: string; children: ReactNode }) {
  const { faint } = useChatColors();
  const shift = useContext(RevealContext);
  const moved = useAnimatedStyle(() => ({ transform: [{ translateX: shift?.get() ?? 0 }] }));
  const shown = useAnimatedStyle(() => ({
    opacity: interpolate(shift?.get() ?? 0, [-40, -12], [1, 0], 'clamp'),
  }));
  return (
    <Animated.View style={moved}>
      {children}
      <Animated.View style={[styles.time, shown]}>
        <Text numberOfLines={1} style={[styles.text, { color: faint }]}>
          {time}
        </Text>
      </Animated.View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  area: { flex: 1 },
  time: {
    position: 'absolute',
    right: -76,
    top: 0,
    bottom: 0,
    width: 62,
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  text: { fontSize: 10.5, fontWeight: '600' },
});
