import { useEffect, type ReactNode } from 'react';
import { Animated, Easing } from 'react-native';
import { NATIVE } from '#/platform/motion';
import { useAnimatedValue } from '../motion/useAnimatedValue';

const MS = 120;

/** What joins a page that already stands comes up softly, most of it in the first frames. */
export function FadeIn({ children }: { children: ReactNode }) {
  const opacity = useAnimatedValue(0);
  // Its first drawing takes long at times, and would use up a fade that began with it.
  useEffect(() => {
    const easing = Easing.out(Easing.cubic);
    Animated.timing(opacity, { toValue: 1, duration: MS, easing, useNativeDriver: NATIVE }).start();
  }, [opacity]);
  return <Animated.View style={{ opacity }}>{children}</Animated.View>;
}
