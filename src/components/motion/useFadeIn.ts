import { useLayoutEffect, useRef } from 'react';
import { Animated } from 'react-native';
import { NATIVE } from '#/platform/motion';
import { useAnimatedValue } from './useAnimatedValue';

const MS = 120;

/** The opacity of what shows `what`: it comes up again whenever that becomes something else. */
export function useFadeIn(what: string): Animated.Value {
  const opacity = useAnimatedValue(1);
  const last = useRef(what);
  useLayoutEffect(() => {
    if (last.current === what) return;
    last.current = what;
    opacity.setValue(0);
    Animated.timing(opacity, { toValue: 1, duration: MS, useNativeDriver: NATIVE }).start();
  }, [what, opacity]);
  return opacity;
}
