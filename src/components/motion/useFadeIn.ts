import { useLayoutEffect, useRef } from 'react';
import { Animated, Easing } from 'react-native';
import { NATIVE } from '#/platform/motion';
import { useAnimatedValue } from './useAnimatedValue';

const MS = 120;

/**
 * The opacity of what shows `what`: it comes up again whenever that becomes something else. `soon` shows most of it in
 * the first frames.
 */
export function useFadeIn(what: string, soon = false): Animated.Value {
  const opacity = useAnimatedValue(1);
  const last = useRef(what);
  useLayoutEffect(() => {
    if (last.current === what) return;
    last.current = what;
    opacity.setValue(0);
    const easing = soon ? Easing.out(Easing.cubic) : undefined;
    Animated.timing(opacity, { toValue: 1, duration: MS, easing, useNativeDriver: NATIVE }).start();
  }, [what, soon, opacity]);
  return opacity;
}
