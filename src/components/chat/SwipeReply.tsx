import { useRef, useState, type ReactNode } from 'react';
import {
  Animated,
  StyleSheet,
  type GestureResponderEvent,
  type StyleProp,
  type ViewStyle,
} from 'react-native';
import { NATIVE } from '#/platform/motion';
import { Icon } from '../icons/Icon';
import { useAnimatedValue } from '../motion/useAnimatedValue';
import { useTheme } from '../theme';

interface Props {
  onReply: () => void;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

const TAKES = { over: 14, flatter: 1.8 };
const FURTHEST = 72;
const REPLIES = 44;
const SHOWS = { inputRange: [0, 24, REPLIES, FURTHEST], outputRange: [0, 0.35, 1, 1] };

/** A swipe to the right answers the message. */
export function SwipeReply({ onReply, style, children }: Props) {
  const { text2 } = useTheme();
  const shift = useAnimatedValue(0);
  const from = useRef({ x: 0, y: 0 });
  const [swiped, setSwiped] = useState(false);
  const way = ({ nativeEvent: { pageX, pageY } }: GestureResponderEvent) => ({
    x: pageX - from.current.x,
    y: pageY - from.current.y,
  });
  const back = () =>
    Animated.spring(shift, { toValue: 0, bounciness: 4, speed: 18, useNativeDriver: NATIVE }).start();
  return (
    <Animated.View
      onStartShouldSetResponderCapture={({ nativeEvent: { pageX, pageY } }) => {
        from.current = { x: pageX, y: pageY };
        return false;
      }}
      onMoveShouldSetResponder={(event) => {
        const { x, y } = way(event);
        return x > TAKES.over && x > TAKES.flatter * Math.abs(y);
      }}
      onResponderGrant={() => setSwiped(true)}
      onResponderMove={(event) => shift.setValue(Math.min(FURTHEST, Math.max(0, way(event).x)))}
      onResponderRelease={(event) => {
        if (way(event).x > REPLIES) onReply();
        back();
      }}
      onResponderTerminate={back}
      style={[style, swiped && { transform: [{ translateX: shift }] }]}
    >
      {swiped && (
        <Animated.View style={[styles.arrow, { opacity: shift.interpolate(SHOWS) }]}>
          <Icon name="reply" size={18} color={text2} />
        </Animated.View>
      )}
      {children}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  arrow: {
    position: 'absolute',
    left: -34,
    top: 0,
    bottom: 0,
    justifyContent: 'center',
    pointerEvents: 'none',
  },
});
