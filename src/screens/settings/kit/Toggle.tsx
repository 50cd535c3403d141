import { LinearGradient } from 'expo-linear-gradient';
import { useEffect } from 'react';
import { Animated, StyleSheet } from 'react-native';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { BRAND_LINE } from '#/lib/brand';
import { NATIVE } from '#/platform/motion';

interface Props {
  /** What it switches, for screen readers. */
  label: string;
  value: boolean;
  /** The switch never changes by itself; it shows `value`. */
  onChange: (value: boolean) => void;
  /** In the colours of the brand instead of the accent. */
  gradient?: boolean;
}

const SPRING = { stiffness: 420, damping: 30, mass: 0.8, useNativeDriver: NATIVE };
const WAY = 20;

export function Toggle({ label, value, onChange, gradient = false }: Props) {
  const theme = useTheme();
  const at = useAnimatedValue(value ? 1 : 0);
  useEffect(() => {
    const slide = Animated.spring(at, { ...SPRING, toValue: value ? 1 : 0 });
    slide.start();
    return () => slide.stop();
  }, [at, value]);
  const opacity = at.interpolate({ inputRange: [0, 1], outputRange: [0, 1], extrapolate: 'clamp' });
  const translateX = at.interpolate({ inputRange: [0, 1], outputRange: [0, WAY] });
  return (
    <Touchable
      accessibilityRole="switch"
      label={label}
      aria-checked={value}
      reach={gradient ? 8 : 6}
      pressedOpacity={1}
      onPress={() => onChange(!value)}
      style={[styles.track, { backgroundColor: theme.fillPress }]}
    >
      <Animated.View style={[styles.on, { opacity, backgroundColor: theme.primary }]}>
        {gradient && (
          <LinearGradient
            colors={BRAND_LINE}
            start={{ x: 0, y: 0 }}
            end={{ x: 1, y: 1 }}
            style={StyleSheet.absoluteFill}
          />
        )}
      </Animated.View>
      <Animated.View style={[styles.thumb, { transform: [{ translateX }] }]} />
    </Touchable>
  );
}

const styles = StyleSheet.create({
  track: { width: 51, height: 31, borderRadius: 15.5 },
  on: { ...StyleSheet.absoluteFill, borderRadius: 15.5, overflow: 'hidden' },
  thumb: {
    position: 'absolute',
    top: 2,
    left: 2,
    width: 27,
    height: 27,
    borderRadius: 13.5,
    backgroundColor: '#ffffff',
    boxShadow: '0 1px 3px rgba(0,0,0,0.25)',
  },
});
