/*
 * Draws a heart, filled with a gradient of the brand colours or as an outline, and animates the
 * change between the two. A switch runs two separate motions: the scale from `pop` shrinks the
 * heart and springs it back, and `burst` carries all sparks from 0 to 1 when it is filled. The
 * sparks mount with the first fill and stay mounted, invisible at both ends of the burst.
 */
import { useId, useState } from 'react';
import { Animated, Easing, StyleSheet, View } from 'react-native';
import Svg, { Defs, LinearGradient, Path, Stop } from 'react-native-svg';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { useOnSwitch } from '#/components/useOnSwitch';
import { BRAND_RING } from '#/lib/brand';
import { memo } from '#/lib/memo';
import { NATIVE } from '#/platform/motion';
import { pop } from './PopIcon';
import { HEART } from './table';

interface Props {
  size?: number;
  filled?: boolean;
  /** For the empty heart's outline, as is `strokeWidth`. */
  color?: string;
  strokeWidth?: number;
}

/**
 * One index per spark; the length also sets the angle between them.
 */
const SPARKS = [0, 1, 2, 3, 4, 5, 6];

/** The like heart. It pops when it is filled or emptied, and filling it throws sparks. */
export function HeartGradient({ size = 24, filled = true, color, strokeWidth }: Props) {
  const scale = useAnimatedValue(1);
  const burst = useAnimatedValue(0);
  // Keeps the sparks out of the tree until the heart is first filled, which spares hearts that
  // merely sit in a list.
  const [hasBurst, setHasBurst] = useState(false);

  useOnSwitch(filled, () => {
    // Filling dips from full size even if an earlier pop is still running; emptying goes on from
    // the current scale.
    if (filled) scale.setValue(1);
    pop(scale, filled).start();
    // Sparks under way fly on when the heart is emptied.
    if (!filled) return;
    // Rewinds a burst that is under way or done, so a second fill throws the sparks from the
    // centre again. At 0 they are transparent and stay so during the 60 ms delay.
    burst.setValue(0);
    setHasBurst(true);
    Animated.timing(burst, {
      toValue: 1,
      duration: 520,
      delay: 60,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: NATIVE,
    }).start();
  });

  return (
    <View style={[styles.box, { width: size, height: size }]}>
      {hasBurst && SPARKS.map((index) => <Spark key={index} index={index} size={size} burst={burst} />)}
      <Animated.View style={{ transform: [{ scale }] }}>
        <HeartShape size={size} filled={filled} color={color} strokeWidth={strokeWidth} />
      </Animated.View>
    </View>
  );
}

/**
 * Position, size and opacity all derive from the shared `burst`, so the sparks need no animations
 * of their own.
 */
function Spark({ index, size, burst }: { index: number; size: number; burst: Animated.Value }) {
  // Spreads the sparks evenly, about 51 degrees apart for seven. Subtracting a quarter turn points
  // the first one up, and 0.25 radians tilt the whole ring about 14 degrees clockwise.
  const direction = (2 * Math.PI * index) / SPARKS.length - Math.PI / 2 + 0.25;
  // At size 24 this is 3.84; below a size of 18.75 the minimum of 3 holds, so sparks stay visible
  // on small hearts.
  const diameter = Math.max(3, 0.16 * size);
  // `unit` is the cosine or sine of the direction. At size 24 a spark flies from 7.2 to 22.8 away
  // from the centre, well outside the box.
  const away = (unit: number) =>
    burst.interpolate({ inputRange: [0, 1], outputRange: [0.3 * size * unit, 0.95 * size * unit] });
  return (
    <Animated.View
      style={[
        styles.spark,
        {
          width: diameter,
          height: diameter,
          borderRadius: diameter / 2,
          backgroundColor: BRAND_RING[index % BRAND_RING.length],
          opacity: burst.interpolate({ inputRange: [0, 0.15, 0.7, 1], outputRange: [0, 1, 0.9, 0] }),
          transform: [
            { translateX: away(Math.cos(direction)) },
            { translateY: away(Math.sin(direction)) },
            { scale: burst.interpolate({ inputRange: [0, 0.3, 1], outputRange: [0.4, 1, 0.3] }) },
          ],
        },
      ]}
    />
  );
}

/**
 * `HeartGradient` passes `color` and `strokeWidth` on even when they are undefined, and the
 * defaults here then apply.
 */
const HeartShape = memo(function HeartShape({
  size = 24,
  filled = true,
  color = '#0a0a0a',
  strokeWidth = 1.7,
}: Props) {
  // In a browser, ids count for the whole page, so each heart needs its own or it could pick up
  // another's gradient. The stops are spread by index / (length - 1), which takes at least two
  // colours.
  const gradient = `heart${useId()}`;
  return (
    <Svg width={size} height={size} viewBox="0 0 24 24">
      {filled ? (
        <>
          <Defs>
            <LinearGradient id={gradient} x1="0" y1="0" x2="1" y2="1">
              {BRAND_RING.map((stop, index) => (
                <Stop key={index} offset={index / (BRAND_RING.length - 1)} stopColor={stop} />
              ))}
            </LinearGradient>
          </Defs>
          <Path d={HEART} fill={`url(#${gradient})`} />
        </>
      ) : (
        <Path
          d={HEART}
          fill="none"
          stroke={color}
          strokeWidth={strokeWidth}
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      )}
    </Svg>
  );
});

/**
 * The centring also places the absolute sparks, so their offsets count from the middle of the
 * heart. Being absolute, they don't push the layout, and they let touches through.
 */
const styles = StyleSheet.create({
  box: { alignItems: 'center', justifyContent: 'center' },
  spark: { position: 'absolute', pointerEvents: 'none' },
});
