import { useLayoutEffect, useRef, useState, type ReactNode } from 'react';
import { Animated, Easing, StyleSheet, View } from 'react-native';
import type { ChatRow } from '#/lib/chat/conversation/types';
import { NATIVE } from '#/platform/motion';
import { useAnimatedValue } from '../motion/useAnimatedValue';
import { useEver } from '../useEver';
import { isWords } from './isWords';

interface Props {
  row: ChatRow;
  children: ReactNode;
}

const UNMEASURED = 44;

/** Slides a message out to its side while the others close up: while it is `vanishing`, and then it is gone. */
export function VanishOut(props: Props) {
  const { row, children } = props;
  const vanishes = useEver(row.vanishing === true);
  return vanishes || !isWords(row) ? <Vanishing {...props} /> : <View>{children}</View>;
}

function Vanishing({ row, children }: Props) {
  const active = row.vanishing === true;
  const mine = row.from === 'me';
  const view = useRef<View>(null);
  const [closes, setCloses] = useState(false);
  const gone = useAnimatedValue(0);
  const room = useAnimatedValue(UNMEASURED);

  useLayoutEffect(() => {
    if (!active) return undefined;
    let goes = true;
    const leave = Animated.timing(gone, {
      toValue: 1,
      duration: 240,
      easing: Easing.in(Easing.cubic),
      useNativeDriver: NATIVE,
    });
    const close = Animated.timing(room, {
      toValue: 0,
      delay: 210,
      duration: 220,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: false,
    });
    leave.start();
    // Measured only now: a list of rows that all tell their heights scrolls badly.
    view.current?.measure((_x, _y, _width, height) => {
      if (!goes) return;
      room.setValue(height || UNMEASURED);
      setCloses(true);
      close.start();
    });
    return () => {
      goes = false;
      leave.stop();
      close.stop();
      // The server refused: the row is back.
      gone.setValue(0);
      setCloses(false);
    };
  }, [active, gone, room]);

  return (
    <Animated.View ref={view} style={active && closes && [styles.closing, { height: room }]}>
      <Animated.View style={active && [mine ? styles.right : styles.left, leaving(gone, mine)]}>
        {children}
      </Animated.View>
    </Animated.View>
  );
}

function leaving(gone: Animated.Value, mine: boolean) {
  const opacity = gone.interpolate({ inputRange: [0, 0.6, 1], outputRange: [1, 0.35, 0] });
  const translateX = gone.interpolate({ inputRange: [0, 1], outputRange: [0, mine ? 90 : -90] });
  const scale = gone.interpolate({ inputRange: [0, 1], outputRange: [1, 0.82] });
  return { opacity, transform: [{ translateX }, { scale }] };
}

const styles = StyleSheet.create({
  closing: { overflow: 'hidden' },
  right: { transformOrigin: 'right center' },
  left: { transformOrigin: 'left center' },
});
