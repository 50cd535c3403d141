import { Animated } from 'react-native';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { NATIVE } from '#/platform/motion';

/** The jolt of a picture that has just taken in a popup. */
export function usePulse() {
  const value = useAnimatedValue(0);
  const scale = value.interpolate({ inputRange: [0, 0.5, 1], outputRange: [1, 1.22, 1] });
  function play(done?: () => void) {
    value.setValue(0);
    const spring = { stiffness: 320, damping: 9, mass: 0.7, useNativeDriver: NATIVE };
    Animated.spring(value, { toValue: 1, ...spring }).start(({ finished }) => {
      if (!finished) return;
      value.setValue(0);
      done?.();
    });
  }
  return { style: { transform: [{ scale }] }, play };
}
