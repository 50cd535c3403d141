import { createContext, useContext, useMemo, useState, type ReactNode } from 'react';
import { StyleSheet, Text } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  Easing,
  interpolate,
  useDerivedValue,
  useSharedValue,
  withTiming,
  type SharedValue,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { createStore, useStore, type Store } from '#/lib/store';
import { useChatColors } from './colors';

const FURTHEST = 70;
const STRETCH = 55;
const BACK = { duration: 240, easing: Easing.out(Easing.cubic) };

interface Reveal {
  shift: SharedValue<number>;
  /** Of the times. */
  opacity: SharedValue<number>;
  /** From the beginning of a swipe until the rows are back. */
  moves: Store<boolean>;
}

const AT_REST = createStore(false);
const RevealContext = createContext<Reveal | null>(null);

/** Around a list of messages: a swipe to the left draws all rows aside and shows the time of each. */
export function RevealArea({ children }: { children: ReactNode }) {
  const shift = useSharedValue(0);
  const opacity = useDerivedValue(() => interpolate(shift.get(), [-40, -12], [1, 0], 'clamp'));
  const [moves] = useState(() => createStore(false));
  const reveal = useMemo(() => ({ shift, opacity, moves }), [shift, opacity, moves]);
  const swipe = useMemo(() => {
    const setMoves = (on: boolean) => moves.set(on);
    return Gesture.Pan()
      .activeOffsetX([-10, Number.MAX_SAFE_INTEGER])
      .failOffsetY([-14, 14])
      .onStart(() => {
        scheduleOnRN(setMoves, true);
      })
      .onUpdate(({ translationX }) => {
        shift.set(-FURTHEST * (1 - Math.exp(-Math.max(0, -translationX) / STRETCH)));
      })
      .onFinalize(() => {
        shift.set(
          withTiming(0, BACK, (finished) => {
            if (finished) scheduleOnRN(setMoves, false);
          }),
        );
      });
  }, [shift, moves]);
  return (
    <RevealContext value={reveal}>
      <GestureDetector gesture={swipe} touchAction="pan-y">
        <Animated.View style={styles.area}>{children}</Animated.View>
      </GestureDetector>
    </RevealContext>
  );
}

/**
 * A row that moves aside, and the time that it uncovers. At rest there is neither a time nor an animated style: each
 * would be a layer of its own, and a list with two layers a row scrolls badly.
 */
export function Revealed({ time, children }: { time: string; children: ReactNode }) {
  const reveal = useContext(RevealContext);
  const moves = useStore(reveal?.moves ?? AT_REST);
  return (
    <Animated.View style={reveal && moves && { transform: [{ translateX: reveal.shift }] }}>
      {children}
      {reveal && moves && <Time opacity={reveal.opacity}>{time}</Time>}
    </Animated.View>
  );
}

function Time({ opacity, children }: { opacity: SharedValue<number>; children: string }) {
  const { faint } = useChatColors();
  return (
    <Animated.View style={[styles.time, { opacity }]}>
      <Text numberOfLines={1} style={[styles.text, { color: faint }]}>
        {children}
      </Text>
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
