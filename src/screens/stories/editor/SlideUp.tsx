import { useEffect, useState, type ReactNode } from 'react';
import { Animated, Easing, StyleSheet, type StyleProp, type ViewStyle } from 'react-native';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { outOfReach } from '#/components/page/outOfReach';
import { NATIVE } from '#/platform/motion';

interface Props {
  open: boolean;
  /** How far the content reaches above the lower edge. */
  height: number;
  style: StyleProp<ViewStyle>;
  children: ReactNode;
}

const COMING = { toValue: 0, duration: 200, easing: Easing.out(Easing.cubic), useNativeDriver: NATIVE };
export const SLIDE_OUT_MS = 160;
const GOING = { toValue: 1, duration: SLIDE_OUT_MS, useNativeDriver: NATIVE };

/** Comes up from below the lower edge and goes back there. */
export function SlideUp({ open, height, style, children }: Props) {
  const [drawn, setDrawn] = useState(open);
  if (open && !drawn) setDrawn(true);
  const away = useAnimatedValue(1);
  useEffect(() => {
    const way = Animated.timing(away, open ? COMING : GOING);
    // The content may take long to draw: its way begins when it is there.
    const frame = requestAnimationFrame(() =>
      way.start(({ finished }) => finished && !open && setDrawn(false)),
    );
    return () => {
      cancelAnimationFrame(frame);
      way.stop();
    };
  }, [open, away]);
  if (!drawn) return null;
  const translateY = away.interpolate({ inputRange: [0, 1], outputRange: [0, height] });
  return (
    <Animated.View
      {...outOfReach(!open)}
      style={[style, !open && styles.leaving, { transform: [{ translateY }] }]}
    >
      {children}
    </Animated.View>
  );
}

const styles = StyleSheet.create({ leaving: { pointerEvents: 'none' } });
