import { useEffect, useMemo } from 'react';
import { Animated, Easing, StyleSheet } from 'react-native';
import { BRAND_RING } from '#/lib/brand';
import { memo } from '#/lib/memo';
import { NATIVE } from '#/platform/motion';
import { SvgPicture } from '#/platform/picture';
import { useAnimatedValue } from '../motion/useAnimatedValue';

interface Props {
  size?: number;
  thickness?: number;
  /** Where the first colour lies, in degrees clockwise from the top. */
  from?: number;
  segments?: number;
}

/** So far a segment reaches under the next one, in degrees; no hairline shows between them. */
const OVERLAP = 0.6;

/** A ring whose colours run around it. Lies over its parent. */
export const ConicRing = memo(function ConicRing({
  size = 66,
  thickness = 3,
  from = 150,
  segments = 72,
}: Props) {
  const xml = useMemo(() => ringPicture(size, thickness, from, segments), [size, thickness, from, segments]);
  return <SvgPicture xml={xml} width={size} height={size} style={styles.over} />;
});

/** Turns while the user's own story is on its way. */
export function SpinningRing({ size = 66, thickness = 3, spinning = true }: Props & { spinning?: boolean }) {
  const turn = useAnimatedValue(0);

  useEffect(() => {
    if (!spinning) return;
    turn.setValue(0);
    const step = { toValue: 1, duration: 900, easing: Easing.linear, useNativeDriver: NATIVE };
    Animated.loop(Animated.timing(turn, step)).start();
    return () => turn.stopAnimation();
  }, [spinning, turn]);

  const rotate = turn.interpolate({ inputRange: [0, 1], outputRange: ['0deg', '360deg'] });
  return (
    <Animated.View style={[styles.over, { width: size, height: size, transform: [{ rotate }] }]}>
      <ConicRing size={size} thickness={thickness} />
    </Animated.View>
  );
}

export function ringPicture(size: number, thickness: number, from: number, segments: number): string {
  const outer = size / 2;
  const inner = outer - thickness;
  const step = 360 / segments;
  const paths = Array.from({ length: segments }, (_, index) => {
    const begin = from + index * step;
    const end = begin + step + OVERLAP;
    const d =
      `M${onCircle(outer, outer, begin)}A${outer} ${outer} 0 0 1 ${onCircle(outer, outer, end)}` +
      `L${onCircle(outer, inner, end)}A${inner} ${inner} 0 0 0 ${onCircle(outer, inner, begin)}Z`;
    return `<path d="${d}" fill="${ringColor(index / segments)}"/>`;
  });
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${size} ${size}">${paths.join('')}</svg>`;
}

function onCircle(center: number, radius: number, angle: number): string {
  const radians = ((angle - 90) * Math.PI) / 180;
  const x = center + radius * Math.cos(radians);
  const y = center + radius * Math.sin(radians);
  return `${x.toFixed(3)} ${y.toFixed(3)}`;
}

/** The brand's ring of colours at `t`, from 0 to 1. */
function ringColor(t: number): string {
  const gaps = BRAND_RING.length - 1;
  const before = Math.min(gaps - 1, Math.floor(t * gaps));
  const from = channels(BRAND_RING[before]);
  const to = channels(BRAND_RING[before + 1]);
  const mixed = from.map((value, index) =>
    Math.round(value + ((to[index] ?? value) - value) * (t * gaps - before)),
  );
  return `rgb(${mixed.join(',')})`;
}

function channels(color = '#000000'): number[] {
  const value = parseInt(color.slice(1), 16);
  return [value >> 16, (value >> 8) & 255, value & 255];
}

const styles = StyleSheet.create({ over: { position: 'absolute' } });
