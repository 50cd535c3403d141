import { useEffect, type ReactNode } from 'react';
import { Animated, type StyleProp, type ViewStyle } from 'react-native';
import { NATIVE } from '#/platform/motion';
import { useAnimatedValue } from './useAnimatedValue';

interface Props {
  shown: boolean;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

const MS = 160;

/** What lies in it keeps its place while it can't be seen. */
export function Fade({ shown, style, children }: Props) {
  const opacity = useAnimatedValue(shown ? 1 : 0);
  useEffect(() => {
    Animated.timing(opacity, { toValue: shown ? 1 : 0, duration: MS, useNativeDriver: NATIVE }).start();
  }, [shown, opacity]);
  return <Animated.View style={[style, { opacity }]}>{children}</Animated.View>;
}
