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
    if (last.current === what) return undefined;
    last.current = what;
    opacity.setValue(0);
    const easing = soon ? Easing.out(Easing.cubic) : undefined;
    let current = true;
    const fade = () => {
      if (!current) return;
      const way = { toValue: 1, duration: MS, easing, useNativeDriver: NATIVE };
      // A value's animations stop when the last view that shows it goes, as "Loading" does for the list it stood for.
      // Whatever came in its place fades in on.
      Animated.timing(opacity, way).start(({ finished }) => !finished && requestAnimationFrame(fade));
    };
    fade();
    return () => {
      current = false;
    };
  }, [what, soon, opacity]);
  return opacity;
}
