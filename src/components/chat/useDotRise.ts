import { useEffect } from 'react';
import { Animated, Easing } from 'react-native';
import { NATIVE } from '#/platform/motion';
import { useAnimatedValue } from '../motion/useAnimatedValue';

/** One of the dots that say somebody writes: waits, rises from 0 to 1, falls and rests, again and again. */
export function useDotRise(wait: number, rest: number): Animated.Value {
  const rise = useAnimatedValue(0);
  useEffect(() => {
    const move = (toValue: number, easing: (part: number) => number) =>
      Animated.timing(rise, { toValue, duration: 330, easing, useNativeDriver: NATIVE });
    const run = Animated.loop(
      Animated.sequence([
        Animated.delay(wait),
        move(1, Easing.out(Easing.quad)),
        move(0, Easing.in(Easing.quad)),
        Animated.delay(rest),
      ]),
    );
    run.start();
    return () => run.stop();
  }, [wait, rest, rise]);
  return rise;
}
