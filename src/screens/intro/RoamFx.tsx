import { useEffect, useMemo } from 'react';
import { Animated, Easing, StyleSheet, View, type ViewStyle } from 'react-native';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { LOW_END } from '#/lib/device';
import { NATIVE } from '#/platform/motion';
import type { FrameSize } from '#/platform/window';
import type { RoamPath } from './roamPath';

interface Props {
  /** Milliseconds that the dot has been on its way. */
  roam: Animated.Value;
  path: RoamPath;
  fx: Animated.Value;
  win: FrameSize;
  /** The dot's resting place, from the middle of the window. */
  rest: { x: number; y: number };
}

const PALETTE = ['#ffb13d', '#ff7a5c', '#ff5c7a'];
const SPARKLES = LOW_END ? 10 : 16;
const TRAIL = LOW_END ? 5 : 8;
const TRAIL_SHRINK = LOW_END ? 2.6 : 1.8;
const TRAIL_LAG_MS = 55;
const BOUNCES = 28;
const BOUNCE_MS = 520;
const BOUNCE_SIZE = 48;

/** Shares of the window, and how far each glow drifts. */
const GLOWS = [
  { colour: '#ff7a5c', x: 0.15, y: 0.2, size: 0.9, drift: [26, 18] },
  { colour: '#ffb13d', x: 0.75, y: 0.55, size: 0.8, drift: [-22, 24] },
  { colour: '#ff5c7a', x: 0.3, y: 0.82, size: 0.85, drift: [20, -22] },
] as const;
const GLOW_DISCS = 10;

/** What goes on around the dot while it roams the window. */
export function RoamFx({ roam, path, fx, win, rest }: Props) {
  const twinkle = useAnimatedValue(0);
  const drift = useAnimatedValue(0);
  useEffect(() => {
    const to = (value: Animated.Value, toValue: number, duration: number, easing: (t: number) => number) =>
      Animated.timing(value, { toValue, duration, easing, useNativeDriver: NATIVE });
    const swing = Easing.inOut(Easing.sin);
    const loops = [
      Animated.loop(to(twinkle, 1, 2600, Easing.linear)),
      Animated.loop(Animated.sequence([to(drift, 1, 4200, swing), to(drift, 0, 4200, swing)])),
    ];
    loops.forEach((loop) => loop.start());
    return () => loops.forEach((loop) => loop.stop());
  }, [twinkle, drift]);

  const { width, height } = win;
  const anchorX = width / 2 + rest.x;
  const anchorY = height / 2 + rest.y;
  const glows = useMemo(
    () => GLOWS.map((glow) => drawGlow(glow, { width, height }, drift)),
    [width, height, drift],
  );
  const sparkles = useMemo(() => drawSparkles({ width, height }, twinkle), [width, height, twinkle]);
  const trail = useMemo(
    () => [...drawBounces(roam, path, anchorX, anchorY), ...drawTrail(roam, path, anchorX, anchorY)],
    [roam, path, anchorX, anchorY],
  );
  return (
    <Animated.View aria-hidden style={[styles.page, { opacity: fx }]}>
      {glows}
      {sparkles}
      {trail}
    </Animated.View>
  );
}

function drawGlow(
  { colour, x, y, size, drift }: (typeof GLOWS)[number],
  win: FrameSize,
  drifting: Animated.Value,
) {
  const edge = size * win.width;
  const move = (by: number) => drifting.interpolate({ inputRange: [0, 1], outputRange: [0, by] });
  return (
    <Animated.View
      key={colour}
      style={[
        disc(x * win.width, y * win.height, edge),
        { transform: [{ translateX: move(drift[0]) }, { translateY: move(drift[1]) }] },
      ]}
    >
      {Array.from({ length: GLOW_DISCS }, (_, index) => {
        const inner = edge * (1 - index / GLOW_DISCS);
        return (
          <View
            key={index}
            style={[disc(edge / 2, edge / 2, inner), { backgroundColor: colour, opacity: 0.014 }]}
          />
        );
      })}
    </Animated.View>
  );
}

function drawSparkles({ width, height }: FrameSize, twinkle: Animated.Value) {
  return Array.from({ length: SPARKLES }, (_, index) => {
    const chance = (shift: number) => {
      const value = Math.sin((index + 1) * 91.7 + shift) * 43758.5453;
      return value - Math.floor(value);
    };
    const size = 2.4 + 3 * chance(69.2);
    const lit = 0.6 * chance(51.9);
    const opacity = twinkle.interpolate({
      inputRange: [0, lit, lit + 0.12, lit + 0.3, 1],
      outputRange: [0.28, 0.28, 1, 0.28, 0.28],
    });
    const place = disc(chance(17.3) * width + size / 2, chance(34.6) * height + size / 2, size);
    return (
      <Animated.View key={`sparkle${index}`} style={[place, { backgroundColor: colourOf(index), opacity }]} />
    );
  });
}

/** A circle bursts where the dot hits a wall. */
function drawBounces(roam: Animated.Value, { T, X, Y }: RoamPath, anchorX: number, anchorY: number) {
  return T.slice(1, BOUNCES + 1).map((at, index) => {
    const hit = index + 1;
    const opacity = roam.interpolate({
      inputRange: [at - 1, at, at + BOUNCE_MS],
      outputRange: [0, 0.85, 0],
      extrapolate: 'clamp',
    });
    const scale = roam.interpolate({
      inputRange: [at, at + BOUNCE_MS],
      outputRange: [0.3, 2.6],
      extrapolate: 'clamp',
    });
    const place = disc(anchorX + (X[hit] ?? 0), anchorY + (Y[hit] ?? 0), BOUNCE_SIZE);
    const border = { borderWidth: 2.5, borderColor: colourOf(hit) };
    return (
      <Animated.View key={`bounce${hit}`} style={[place, border, { opacity, transform: [{ scale }] }]} />
    );
  });
}

function drawTrail(roam: Animated.Value, { T, X, Y }: RoamPath, anchorX: number, anchorY: number) {
  return Array.from({ length: TRAIL }, (_, index) => {
    const lag = TRAIL_LAG_MS * (index + 1);
    const follow = (places: number[]) =>
      roam.interpolate({ inputRange: T.map((at) => at + lag), outputRange: places, extrapolate: 'clamp' });
    const look = { backgroundColor: colourOf(index), opacity: 0.55 - (index * 0.5) / TRAIL };
    const transform = [{ translateX: follow(X) }, { translateY: follow(Y) }];
    return (
      <Animated.View
        key={`trail${index}`}
        style={[disc(anchorX, anchorY, 22 - index * TRAIL_SHRINK), look, { transform }]}
      />
    );
  });
}

function colourOf(index: number) {
  return PALETTE[index % PALETTE.length];
}

function disc(centreX: number, centreY: number, size: number): ViewStyle {
  return {
    position: 'absolute',
    left: centreX - size / 2,
    top: centreY - size / 2,
    width: size,
    height: size,
    borderRadius: size / 2,
  };
}

const styles = StyleSheet.create({
  page: { ...StyleSheet.absoluteFill, overflow: 'hidden', pointerEvents: 'none' },
});
