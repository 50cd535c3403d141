import { useEffect, type ReactNode } from 'react';
import { Animated, type StyleProp, type ViewStyle } from 'react-native';
import { NATIVE } from '#/platform/motion';
import { useAnimatedValue } from './useAnimatedValue';

interface Props {
  shown: boolean;
  /** For how long it comes, and goes. */
  comes?: number;
  goes?: number;
  /** How long it waits before it comes. */
  waits?: number;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

const FADE_MS = 160;

/** What lies in it keeps its place while it can't be seen. */
export function Fade({ shown, comes = FADE_MS, goes = FADE_MS, waits = 0, style, children }: Props) {
  const opacity = useAnimatedValue(shown ? 1 : 0);
  useEffect(() => {
    const way = shown ? { toValue: 1, duration: comes, delay: waits } : { toValue: 0, duration: goes };
    Animated.timing(opacity, { ...way, useNativeDriver: NATIVE }).start();
  }, [shown, comes, goes, waits, opacity]);
  return <Animated.View style={[style, { opacity }]}>{children}</Animated.View>;
}
