import { LinearGradient } from 'expo-linear-gradient';
import { useEffect } from 'react';
import { Animated, Easing, StyleSheet, View } from 'react-native';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { LOW_END } from '#/lib/device';
import { memo } from '#/lib/memo';
import { NATIVE } from '#/platform/motion';
import { useFrameSize } from '#/platform/window';
import { Blob, blobLayer } from './Blob';

interface Props {
  /** The same seed always gives the same colours. */
  seed: number;
  /** The blobs drift; else they rest where they are. */
  active: boolean;
  isDark: boolean;
  /** Of the page; the window's when 0. */
  height?: number;
}

/** The colours of three blobs, and of the glow from below. */
export const AURORA_PALETTES = [
  ['#ff6a3d', '#c2185b', '#ffb347', '#2a0f1e'],
  ['#5b6bff', '#a23bff', '#19c2ff', '#0f1030'],
  ['#14d1a0', '#0a84ff', '#8affc8', '#06202a'],
  ['#ff4fa3', '#7a3bff', '#ff9a5a', '#240a2a'],
  ['#00b3ff', '#00ffd0', '#4b6bff', '#071a2e'],
  ['#ff4d4d', '#ff8a3d', '#e83bd0', '#2a0c0c'],
  ['#f5c542', '#ff7a4d', '#c23b8a', '#26160a'],
] as const;

/** Places, sizes and ways as parts of the page's width and height or of the first blob. */
const BLOBS = [
  { x: 0.12, y: 0.14, size: 1, opacity: 1, dx: 0.16, dy: 0.05, grows: 1.22, turns: '18deg' },
  { x: 0.82, y: 0.52, size: 1.05, opacity: 0.9, dx: 0.14, dy: 0.07, grows: 1.18, turns: '-22deg' },
  { x: 0.22, y: 0.92, size: 0.95, opacity: 0.8, dx: 0.18, dy: 0.04, grows: 1.25, turns: '14deg' },
] as const;

/** Three large blobs of colour that drift behind a voice. */
export const Aurora = memo(function Aurora({ seed, active, isDark, height = 0 }: Props) {
  const frame = useFrameSize();
  const width = Math.round(frame.width);
  const tall = Math.round(height > 0 ? height : frame.height);
  const edge = Math.round(1.55 * width);
  const palette = AURORA_PALETTES[Math.abs(seed) % AURORA_PALETTES.length] ?? AURORA_PALETTES[0];
  const base = palette[3];
  const drifting = active && !LOW_END;
  const drifts = [
    useDrift(0, 11_000, drifting),
    useDrift(0.5, 15_000, drifting),
    useDrift(0.25, 19_000, drifting),
  ];
  return (
    <View style={[styles.aurora, blobLayer]}>
      <LinearGradient
        colors={[base + (isDark ? 'b0' : '22'), `${base}00`]}
        start={{ x: 0.5, y: 1 }}
        end={{ x: 0.5, y: 0 }}
        style={StyleSheet.absoluteFill}
      />
      {BLOBS.map((blob, index) => {
        const size = blob.size * edge;
        const drift = drifts[index];
        const along = (outputRange: number[]) => drift?.interpolate({ inputRange: [0, 1], outputRange });
        return (
          <Animated.View
            key={index}
            style={{
              position: 'absolute',
              left: blob.x * width - size / 2,
              top: blob.y * tall - size / 2,
              width: size,
              height: size,
              opacity: blob.opacity * (isDark ? 0.62 : 0.4),
              transform: [
                { translateX: along([-blob.dx * width, blob.dx * width]) ?? 0 },
                { translateY: along([blob.dy * tall, -blob.dy * tall]) ?? 0 },
                { scale: along([1, blob.grows]) ?? 1 },
                {
                  rotate:
                    drift?.interpolate({ inputRange: [0, 1], outputRange: ['0deg', blob.turns] }) ?? '0deg',
                },
              ],
            }}
          >
            <Blob color={palette[index] ?? base} size={size} />
          </Animated.View>
        );
      })}
    </View>
  );
});

/** Goes to and fro between 0 and 1 while it runs, each way in `duration`. */
function useDrift(start: number, duration: number, runs: boolean): Animated.Value {
  const value = useAnimatedValue(start);
  useEffect(() => {
    if (!runs) return;
    let going = true;
    function go(toValue: number) {
      const easing = Easing.inOut(Easing.sin);
      Animated.timing(value, { toValue, duration, easing, useNativeDriver: NATIVE }).start(
        ({ finished }) => finished && going && go(1 - toValue),
      );
    }
    go(1);
    return () => {
      going = false;
      value.stopAnimation();
    };
  }, [value, duration, runs]);
  return value;
}

const styles = StyleSheet.create({
  aurora: { ...StyleSheet.absoluteFill, overflow: 'hidden', pointerEvents: 'none' },
});
