import { Animated, Easing } from 'react-native';
import { NATIVE } from '#/platform/motion';

/**
 * How a page or viewer goes when the user is led elsewhere (`isLedAway`): where it stands, and slowly at first, so that
 * the next page has come over most of it by then.
 */
export function fadeAway(opacity: Animated.Value): Animated.CompositeAnimation {
  const way = { toValue: 0, duration: 200, easing: Easing.in(Easing.quad), useNativeDriver: NATIVE };
  return Animated.timing(opacity, way);
}
