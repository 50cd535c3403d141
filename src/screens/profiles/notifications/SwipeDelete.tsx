import { useRef, useState, type ReactNode } from 'react';
import { Animated, Easing, StyleSheet, View, type GestureResponderEvent } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { useTheme } from '#/components/theme';
import { useLatest } from '#/components/useLatest';
import { answering } from '#/platform/keys';
import { NATIVE } from '#/platform/motion';

interface Props {
  onDelete: () => void;
  /** Draws the row, with what a screen reader's "Delete" does there. */
  children: (remove: () => void) => ReactNode;
}

const TAKES = { over: 12, flatter: 1.8 };
const FAR = 110;
/** Points a millisecond. */
const FAST = 0.9;
const AWAY = -420;

/** A swipe to the left takes the row out of its list; so does the Delete key. */
export function SwipeDelete({ onDelete, children }: Props) {
  const theme = useTheme();
  const shift = useAnimatedValue(0);
  const [natural, setNatural] = useState(0);
  /** The row's height, once it shrinks. */
  const [height, setHeight] = useState<Animated.Value | null>(null);
  const start = useRef({ x: 0, y: 0 });
  const last = useRef({ x: 0, at: 0, speed: 0 });

  const way = ({ nativeEvent }: GestureResponderEvent) => ({
    x: nativeEvent.pageX - start.current.x,
    y: nativeEvent.pageY - start.current.y,
  });
  const back = () =>
    Animated.spring(shift, { toValue: 0, bounciness: 5, speed: 18, useNativeDriver: NATIVE }).start();
  function shrink() {
    if (natural === 0) return onDelete();
    const shrinking = new Animated.Value(natural);
    setHeight(shrinking);
    Animated.timing(shrinking, {
      toValue: 0,
      duration: 190,
      easing: Easing.out(Easing.cubic),
      // Heights can't be moved by the phone's own driver.
      useNativeDriver: false,
    }).start(onDelete);
  }
  function remove() {
    const slide = { toValue: AWAY, duration: 170, easing: Easing.in(Easing.cubic), useNativeDriver: NATIVE };
    Animated.timing(shift, slide).start(shrink);
  }
  const removeRow = useLatest(remove);
  function move(event: GestureResponderEvent) {
    const { x } = way(event);
    const { timestamp } = event.nativeEvent;
    const passed = timestamp - last.current.at;
    const speed = passed > 0 ? (x - last.current.x) / passed : last.current.speed;
    last.current = { x, at: timestamp, speed };
    shift.setValue(Math.min(0, x));
  }
  return (
    <Animated.View
      {...answering({ Delete: remove })}
      // The row inside has the focus.
      tabIndex={undefined}
      onLayout={({ nativeEvent }) => {
        if (!height) setNatural(nativeEvent.layout.height);
      }}
      style={[styles.row, height && { height }]}
    >
      <View style={[styles.strip, { backgroundColor: theme.notify }]}>
        <Icon name="trash" size={22} color="#ffffff" />
      </View>
      <Animated.View
        onStartShouldSetResponderCapture={({ nativeEvent }) => {
          start.current = { x: nativeEvent.pageX, y: nativeEvent.pageY };
          last.current = { x: 0, at: nativeEvent.timestamp, speed: 0 };
          return false;
        }}
        onMoveShouldSetResponderCapture={(event) => {
          const { x, y } = way(event);
          return -x > TAKES.over && -x > TAKES.flatter * Math.abs(y);
        }}
        onResponderTerminationRequest={() => false}
        onResponderMove={move}
        onResponderRelease={(event) => {
          if (-way(event).x > FAR || -last.current.speed > FAST) remove();
          else back();
        }}
        onResponderTerminate={back}
        style={{ backgroundColor: theme.bg, transform: [{ translateX: shift }] }}
      >
        {children(removeRow)}
      </Animated.View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  row: { overflow: 'hidden' },
  strip: { ...StyleSheet.absoluteFill, alignItems: 'flex-end', justifyContent: 'center', paddingRight: 24 },
});
