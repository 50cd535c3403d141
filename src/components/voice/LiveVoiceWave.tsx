import { LinearGradient } from 'expo-linear-gradient';
import { useEffect, useMemo, useRef } from 'react';
import { Animated, Easing, StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { useAnimatedValue } from '../motion/useAnimatedValue';
import { LOWEST_BAR, METER_MS } from '#/lib/voice/levelMeter';
import { memo } from '#/lib/memo';
import { NATIVE } from '#/platform/motion';
import type { Recorder } from '#/platform/recorder';
import { useMicLevel } from './useMicLevel';
import { useWidth } from './useWidth';

const LIVE_COLOR = '#ffb13d';
const GLOW_COLOR = '#ffe8b8';

interface Props {
  recorder?: Recorder | null;
  active?: boolean;
  color?: string;
  height?: number;
  barW?: number;
  gap?: number;
  /** The left edge fades into this "#rrggbb". */
  fadeTo?: string;
  amp?: Animated.Value;
  onLevel?: (level: number) => void;
  style?: StyleProp<ViewStyle>;
}

/** A ring of bars that is used again and again: a long recording costs no more than a short one. */
interface Pool {
  bars: { x: Animated.Value; scale: Animated.Value }[];
  newest: number;
}

/** The bars that run along while the microphone records. */
export const LiveVoiceWave = memo(function LiveVoiceWave({
  recorder,
  active = true,
  color,
  height = 28,
  barW = 3,
  gap = 2.5,
  fadeTo,
  amp,
  onLevel,
  style,
}: Props) {
  const [width, onLayout] = useWidth();
  const step = barW + gap;
  const strip = useAnimatedValue(0);
  const bars = useMemo(() => {
    const count = width > 0 ? Math.ceil(width / step) + 2 : 0;
    return Array.from({ length: count }, (_, index) => ({
      x: new Animated.Value(index * step),
      scale: new Animated.Value(LOWEST_BAR),
    }));
  }, [width, step]);
  const pool = useRef<Pool>({ bars: [], newest: 0 });

  useEffect(() => {
    const newest = bars.length - 1;
    pool.current = { bars, newest };
    strip.setValue(width - step - newest * step);
  }, [bars, width, step, strip]);

  useMicLevel(
    recorder,
    active && bars.length > 0,
    (level) => {
      onLevel?.(level);
      pool.current.newest += 1;
      const { bars: ring, newest } = pool.current;
      const bar = ring[newest % ring.length];
      if (!bar) return;
      bar.x.setValue(newest * step);
      bar.scale.setValue(LOWEST_BAR);
      // Each reading overtakes the strip's last move, but not the bar that still grows.
      const move = [
        Animated.timing(bar.scale, {
          toValue: Math.max(level, restingSwell(newest)),
          duration: 140,
          easing: Easing.out(Easing.back(2.2)),
          useNativeDriver: NATIVE,
        }),
        Animated.timing(strip, {
          toValue: width - step - newest * step,
          duration: METER_MS,
          easing: Easing.linear,
          useNativeDriver: NATIVE,
        }),
      ];
      Animated.parallel(move, { stopTogether: false }).start();
    },
    amp,
  );

  return (
    <View pointerEvents="none" onLayout={onLayout} style={[styles.view, { height }, style]}>
      <Animated.View style={[StyleSheet.absoluteFill, { transform: [{ translateX: strip }] }]}>
        {bars.map(({ x, scale }, index) => (
          <Animated.View
            key={index}
            style={[
              styles.bar,
              { width: barW, height, borderRadius: barW / 2, backgroundColor: color || LIVE_COLOR },
              { opacity: between(scale, [LOWEST_BAR, 0.5, 1], [0.45, 0.9, 1]) },
              { transform: [{ translateX: x }, { scaleY: scale }] },
            ]}
          >
            <Animated.View
              style={[styles.glow, { opacity: between(scale, [LOWEST_BAR, 0.55, 1], [0, 0.35, 0.75]) }]}
            />
          </Animated.View>
        ))}
      </Animated.View>
      {fadeTo && (
        <LinearGradient
          colors={[fadeTo, `${fadeTo}00`]}
          start={{ x: 0, y: 0 }}
          end={{ x: 1, y: 0 }}
          style={styles.fade}
        />
      )}
    </View>
  );
});

/** The dot that pulses with the voice. */
export function LiveDot({
  amp,
  color = LIVE_COLOR,
  size = 8,
}: {
  amp: Animated.Value;
  color?: string;
  size?: number;
}) {
  const circle = { width: size, height: size, borderRadius: size / 2, backgroundColor: color };
  const halo = {
    opacity: amp.interpolate({ inputRange: [0, 1], outputRange: [0.25, 0.5] }),
    transform: [{ scale: amp.interpolate({ inputRange: [0, 1], outputRange: [1.2, 2.4] }) }],
  };
  return (
    <View style={[styles.dot, { width: size * 2.4, height: size * 2.4 }]}>
      <Animated.View style={[styles.halo, circle, halo]} />
      <View style={circle} />
    </View>
  );
}

/** Even silence breathes. */
function restingSwell(index: number): number {
  return (
    LOWEST_BAR + 0.3 * (0.5 + 0.5 * Math.sin(0.42 * index)) + 0.14 * Math.abs(Math.sin(1.15 * index + 1.7))
  );
}

function between(value: Animated.Value, inputRange: number[], outputRange: number[]) {
  return value.interpolate({ inputRange, outputRange, extrapolate: 'clamp' });
}

const styles = StyleSheet.create({
  view: { flexGrow: 1, overflow: 'hidden' },
  bar: { position: 'absolute', left: 0, top: 0, overflow: 'hidden' },
  glow: { flex: 1, backgroundColor: GLOW_COLOR },
  fade: { position: 'absolute', left: 0, top: 0, bottom: 0, width: 36 },
  dot: { alignItems: 'center', justifyContent: 'center' },
  halo: { position: 'absolute' },
});
