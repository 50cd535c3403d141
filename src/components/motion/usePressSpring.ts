import { Animated } from 'react-native';
import { NATIVE } from '#/platform/motion';
import { useAnimatedValue } from './useAnimatedValue';

const PRESSED = { stiffness: 420, damping: 22, mass: 0.6, useNativeDriver: NATIVE };
const RELEASED = { toValue: 1, stiffness: 260, damping: 8, mass: 0.6, useNativeDriver: NATIVE };

/** For what shrinks to `least` of its size under the finger and springs back. */
export function usePressSpring(least: number) {
  const scale = useAnimatedValue(1);
  return {
    scale,
    in: () => Animated.spring(scale, { ...PRESSED, toValue: least }).start(),
    out: () => Animated.spring(scale, RELEASED).start(),
  };
}
