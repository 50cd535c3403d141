import { useImperativeHandle, useRef, useState, type Ref } from 'react';
import { Animated, Easing, StyleSheet } from 'react-native';
import { NATIVE } from '#/platform/motion';
import { Icon } from '../icons/Icon';
import { useAnimatedValue } from '../motion/useAnimatedValue';
import { useTheme } from '../theme';
import { Touchable } from '../Touchable';

export interface BottomButton {
  /** The list has moved; 0 is its newest end. */
  update(offset: number): void;
}

interface Props {
  ref: Ref<BottomButton>;
  onPress: () => void;
  bottom?: number;
  right?: number;
}

const SHOWS_ABOVE = 240;
const HIDES_BELOW = 120;
const STEADY = 14;

/** Leads back to the newest message. The list tells it where it stands, without drawing anything itself. */
export function ScrollToBottomButton({ ref, onPress, bottom = 12, right = 14 }: Props) {
  const theme = useTheme();
  const there = useAnimatedValue(0);
  const wanted = useRef(false);
  const touched = useRef<{ x: number; y: number } | null>(null);
  const [drawn, setDrawn] = useState(false);

  function show(on: boolean) {
    wanted.current = on;
    if (on) setDrawn(true);
    Animated.timing(there, {
      toValue: on ? 1 : 0,
      duration: on ? 140 : 110,
      easing: Easing.out(Easing.quad),
      useNativeDriver: NATIVE,
    }).start(({ finished }) => finished && !wanted.current && setDrawn(false));
  }
  useImperativeHandle(ref, () => ({
    update(offset) {
      const on = offset > (wanted.current ? HIDES_BELOW : SHOWS_ABOVE);
      // Under a finger it stays; the next movement hides it.
      if (on !== wanted.current && (on || !touched.current)) show(on);
    },
  }));
  if (!drawn) return null;
  const scale = there.interpolate({ inputRange: [0, 1], outputRange: [0.7, 1] });
  return (
    <Animated.View style={[styles.place, { bottom, right, opacity: there, transform: [{ scale }] }]}>
      <Touchable
        label="Newest messages"
        pressedOpacity={0.8}
        onPressIn={({ nativeEvent: { pageX, pageY } }) => (touched.current = { x: pageX, y: pageY })}
        onPressOut={() => setTimeout(() => (touched.current = null))}
        onPress={({ nativeEvent: { pageX, pageY } }) => {
          const from = touched.current;
          if (!from || Math.hypot(pageX - from.x, pageY - from.y) <= STEADY) onPress();
        }}
        style={[
          styles.disc,
          {
            backgroundColor: theme.isDark ? 'rgba(44,44,48,0.96)' : 'rgba(255,255,255,0.96)',
            borderColor: theme.hairline,
          },
        ]}
      >
        <Icon name="chevron-down" size={20} color={theme.text} strokeWidth={2.2} />
      </Touchable>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  place: { position: 'absolute' },
  disc: {
    width: 40,
    height: 40,
    borderRadius: 20,
    borderWidth: StyleSheet.hairlineWidth,
    alignItems: 'center',
    justifyContent: 'center',
    boxShadow: '0 2px 8px rgba(0,0,0,0.2)',
  },
});
