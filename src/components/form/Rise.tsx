/*
 * Fades its children in while they slide up to their place, once, on mount. A single value running
 * from 0 to 1 drives both opacity and offset.
 */
import { useEffect, type ReactNode } from 'react';
import { Animated, Easing, type StyleProp, type ViewStyle } from 'react-native';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { NATIVE } from '#/platform/motion';

interface RiseProps {
  delay?: number;
  from?: number;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

export function Rise({ delay = 0, from = 18, style, children }: RiseProps) {
  const risen = useAnimatedValue(0);
  useEffect(() => {
    const rise = Animated.timing(risen, {
      toValue: 1,
      duration: 420,
      delay,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: NATIVE,
    });
    rise.start();
    // Unmounting during the delay or the movement ends the animation.
    return () => rise.stop();
    // What is on show stays where it is, whatever its place in the row becomes.
    // eslint-disable-next-line react-hooks/exhaustive-deps
  }, []);
  // With `from` at 18, a value of 0.5 draws the children 9 units low at half opacity.
  const translateY = risen.interpolate({ inputRange: [0, 1], outputRange: [from, 0] });
  return (
    <Animated.View style={[style, { opacity: risen, transform: [{ translateY }] }]}>{children}</Animated.View>
  );
}
