import { useState } from 'react';
import { Animated } from 'react-native';

/** An animation value that lives as long as its view. */
export function useAnimatedValue(initial: number): Animated.Value {
  const [value] = useState(() => new Animated.Value(initial));
  return value;
}
