import { useEffect, type ReactNode } from 'react';
import { Animated } from 'react-native';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { NATIVE } from '#/platform/motion';

/** A comment that was written just now comes up out of the composer. */
export function FlyIn({ fly = false, children }: { fly?: boolean; children: ReactNode }) {
  const at = useAnimatedValue(fly ? 0 : 1);
  useEffect(() => {
    const spring = Animated.spring(at, { toValue: 1, friction: 7, tension: 90, useNativeDriver: NATIVE });
    spring.start(({ finished }) => {
      if (!finished) at.setValue(1);
    });
    return () => spring.stop();
  }, [at]);
  const style = {
    opacity: at.interpolate({ inputRange: [0, 0.4], outputRange: [0, 1], extrapolate: 'clamp' }),
    transformOrigin: 'bottom left',
    transform: [
      { translateY: at.interpolate({ inputRange: [0, 1], outputRange: [90, 0] }) },
      { scale: at.interpolate({ inputRange: [0, 1], outputRange: [0.9, 1] }) },
    ],
  };
  return <Animated.View style={style}>{children}</Animated.View>;
}
