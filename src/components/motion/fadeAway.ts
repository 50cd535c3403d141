import { Animated, Easing } from 'react-native';
import { NATIVE } from '#/platform/motion';

/** By then the next page is in place. */
const COMES_MS = 240;
const FADE_MS = 120;

/**
 * How a page or viewer goes when the user is led elsewhere (`isLedAway`): it stays where it stands, and whole, until the
 * next page is in place. If that came over it, nobody sees the rest; if it came beneath, it shows as this one fades.
 */
export function fadeAway(opacity: Animated.Value): Animated.CompositeAnimation {
  const way = { toValue: 0, duration: FADE_MS, easing: Easing.linear, useNativeDriver: NATIVE };
  return Animated.timing(opacity, { ...way, delay: COMES_MS });
}
