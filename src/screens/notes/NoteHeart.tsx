import { useEffect } from 'react';
import { Animated, Easing, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { NATIVE } from '#/platform/motion';

export const LIKED = '#ff2d6f';

interface Props {
  /** Each change to another count plays it once. */
  trigger?: number;
  size?: number;
  color?: string;
  style?: StyleProp<ViewStyle>;
}

/** A heart that pops up, floats away and fades. */
export function NoteHeart({ trigger = 0, size = 30, color = LIKED, style }: Props) {
  const p = useAnimatedValue(0);
  useEffect(() => {
    if (!trigger) return;
    p.setValue(0);
    const easing = Easing.out(Easing.quad);
    const run = Animated.timing(p, { toValue: 1, duration: 1000, easing, useNativeDriver: NATIVE });
    run.start();
    return () => run.stop();
  }, [p, trigger]);
  if (!trigger) return null;
  const along = (inputRange: number[], outputRange: number[] | string[]) =>
    p.interpolate({ inputRange, outputRange: outputRange as number[] });
  return (
    <Animated.View
      style={[
        styles.heart,
        style,
        {
          opacity: along([0, 0.08, 0.62, 1], [0, 1, 1, 0]),
          transform: [
            { translateY: along([0, 1], [6, -30]) },
            { translateX: along([0, 0.25, 0.5, 0.75, 1], [0, 5, -4, 4, 0]) },
            { rotate: along([0, 0.3, 0.6, 1], ['-10deg', '8deg', '-6deg', '4deg']) },
            { scale: along([0, 0.14, 0.28, 1], [0.2, 1.22, 1, 0.9]) },
          ],
        },
      ]}
    >
      <Icon name="heart-solid" size={size} color={color} />
    </Animated.View>
  );
}

/** Tells that a note is liked. */
export function LikedMark({ size, glow, style }: { size: number; glow: number; style?: ViewStyle }) {
  const halo = { width: size / 2, height: size / 2, boxShadow: `0 0 ${glow}px ${glow / 2}px ${LIKED}99` };
  return (
    <View accessibilityLabel="Liked" accessibilityRole="image" style={[styles.mark, style]}>
      <View style={[styles.halo, halo]} />
      <Icon name="heart-solid" size={size} color={LIKED} />
    </View>
  );
}

const styles = StyleSheet.create({
  heart: { alignItems: 'center', justifyContent: 'center', pointerEvents: 'none' },
  mark: { position: 'absolute', alignItems: 'center', justifyContent: 'center', pointerEvents: 'none' },
  halo: { position: 'absolute', borderRadius: 99 },
});
