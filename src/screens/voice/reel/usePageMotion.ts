import { useEffect } from 'react';
import { Animated, Easing } from 'react-native';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { NATIVE } from '#/platform/motion';

/** A page that was away for less than this doesn't come in again. */
const FORGET_MS = 900;

/** How the parts of a page come in when it gets on show. */
export function useEntrance(live: boolean) {
  const entrance = useAnimatedValue(0);
  useEffect(() => {
    if (live) {
      const spring = { toValue: 1, damping: 20, stiffness: 120, mass: 1, useNativeDriver: NATIVE };
      Animated.spring(entrance, spring).start();
      return;
    }
    const timer = setTimeout(() => entrance.setValue(0), FORGET_MS);
    return () => clearTimeout(timer);
  }, [entrance, live]);
  const from = (start: number, end = 0) =>
    entrance.interpolate({ inputRange: [0, 1], outputRange: [start, end] });
  return {
    wave: { opacity: from(0.4, 1), transform: [{ scaleY: from(0.45, 1) }] },
    author: { opacity: entrance, transform: [{ translateX: from(36) }] },
    lyrics: { opacity: from(0.5, 1), transform: [{ translateY: from(18) }] },
  };
}

/** The veil over a page whose voice is held. */
export function useVeil(holding: boolean): Animated.AnimatedInterpolation<number> {
  const veil = useAnimatedValue(0);
  useEffect(() => {
    Animated.timing(veil, {
      toValue: holding ? 1 : 0,
      duration: holding ? 120 : 160,
      easing: Easing.inOut(Easing.ease),
      useNativeDriver: NATIVE,
    }).start();
  }, [veil, holding]);
  return veil.interpolate({ inputRange: [0, 1], outputRange: [0, 0.28] });
}
