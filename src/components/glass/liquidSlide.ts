import { Animated, Easing } from 'react-native';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { NATIVE } from '#/platform/motion';

/** A bubble that slides to a place and stretches on the way. */
export function useLiquidSlide(start = 0) {
  const x = useAnimatedValue(start);
  const stretch = useAnimatedValue(0);

  /** `distance` counts in slots: longer ways take longer. */
  function go(target: number, distance = 1) {
    const duration = Math.min(340, 200 + 35 * Math.max(1, distance));
    Animated.parallel([
      Animated.timing(x, {
        toValue: target,
        duration,
        easing: Easing.bezier(0.25, 1, 0.3, 1),
        useNativeDriver: NATIVE,
      }),
      Animated.sequence([
        Animated.timing(stretch, {
          toValue: 1,
          duration: 0.35 * duration,
          easing: Easing.out(Easing.quad),
          useNativeDriver: NATIVE,
        }),
        Animated.spring(stretch, { toValue: 0, friction: 6.5, tension: 150, useNativeDriver: NATIVE }),
      ]),
    ]).start();
  }

  const bubbleStyle = {
    transform: [
      { translateX: x },
      { scaleX: stretch.interpolate({ inputRange: [0, 1], outputRange: [1, 1.22] }) },
      { scaleY: stretch.interpolate({ inputRange: [0, 1], outputRange: [1, 0.9] }) },
    ],
  };
  return { x, stretch, go, bubbleStyle };
}

/** The share of an amount that falls to one slot: all of it with the position on the slot, none from its neighbours on. */
export function splitAt(position: Animated.Value, amount: Animated.Value, index: number, step: number) {
  const nearness = position.interpolate({
    inputRange: [(index - 1) * step, index * step, (index + 1) * step],
    outputRange: [0, 1, 0],
    extrapolate: 'clamp',
  });
  return Animated.multiply(amount, nearness);
}
