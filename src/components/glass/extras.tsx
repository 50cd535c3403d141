/*
 * Gathers pieces for glass screens: a wide and a round button on `Pressable`, plain colours for
 * surfaces without a drawn face, a text field style, and the motion of a sliding bubble. The round
 * button drives its stretch and its icon from one press amount. For the bubble, `useLiquidSlide`
 * owns the position and the stretch, its `go` animates both, and `splitAt` turns a position and an
 * amount into the share of a single slot.
 */
import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import {
  Animated,
  Easing,
  Pressable,
  StyleSheet,
  Text,
  type StyleProp,
  type TextStyle,
  type ViewStyle,
} from 'react-native';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { useTheme, type ThemePalette } from '#/components/theme';
import { NATIVE } from '#/platform/motion';
import { Disperse } from './Disperse';
import { Glass } from './Glass';

interface ButtonProps {
  label?: string;
  onPress: () => void;
  disabled?: boolean;
  /**
   * Swaps the theme's primary colour for its `notify` colour, in the fill and the shadow alike.
   */
  destructive?: boolean;
  style?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  /**
   * Replaces the label text inside the gloss, while `label` is still read out by screen readers.
   */
  children?: ReactNode;
}

export function GlassButton({
  label,
  onPress,
  disabled = false,
  destructive = false,
  style,
  textStyle,
  children,
}: ButtonProps) {
  const theme = useTheme();
  // Has to be #rrggbb, since the shadow appends two more hex digits for its alpha.
  const color = destructive ? theme.notify : theme.primary;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      disabled={disabled}
      onPress={onPress}
      style={[
        styles.button,
        { backgroundColor: color, boxShadow: `0 4px 10px ${color}59`, opacity: disabled ? 0.45 : 1 },
        style,
      ]}
    >
      <LinearGradient
        colors={['rgba(255,255,255,0.34)', 'rgba(255,255,255,0.06)', 'rgba(0,0,0,0.06)']}
        locations={[0, 0.55, 1]}
        style={styles.gloss}
      >
        {children ?? <Text style={[styles.label, textStyle]}>{label}</Text>}
      </LinearGradient>
    </Pressable>
  );
}

interface IconButtonProps {
  /** What it does, for those who can't see the icon. */
  label: string;
  onPress: () => void;
  render: (color: string) => ReactNode;
  /**
   * Without it the icon takes the theme's text colour.
   */
  color?: string;
  size?: number;
  /**
   * The touch area may be larger than the glass, which is `size` across and centred in it.
   */
  hitSize?: number;
}

/** A round glass button that gives like a drop when pressed. */
export function GlassIconButton({ label, onPress, render, color, size = 36, hitSize = 44 }: IconButtonProps) {
  const { text } = useTheme();
  const press = useAnimatedValue(0);
  // Builds a handler for one end of the press. Each new spring starts from where the value stands,
  // so a quick tap turns back midway without a jump.
  const spring = (toValue: number, friction: number, tension: number) => () =>
    Animated.spring(press, { toValue, friction, tension, useNativeDriver: NATIVE }).start();
  // The two axes use different maxima, 1.14 and 1.04, so the circle becomes a wide oval and not
  // just a larger circle.
  const stretch = (most: number) => press.interpolate({ inputRange: [0, 1], outputRange: [1, most] });
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      onPressIn={spring(1, 7, 260)}
      onPressOut={spring(0, 4.5, 170)}
      style={[styles.centred, { width: hitSize, height: hitSize }]}
    >
      <Animated.View style={{ transform: [{ scaleX: stretch(1.14) }, { scaleY: stretch(1.04) }] }}>
        <Glass radius={size / 2} style={[styles.centred, { width: size, height: size }]}>
          <Disperse amount={press} render={render} color={color ?? text} spread={1.8} lens={0.07} />
        </Glass>
      </Animated.View>
    </Pressable>
  );
}

export interface GlassColors {
  /** Top and bottom. */
  fill: [string, string];
  rim: string;
  spec: string;
  shadow: string;
}

/** Plain colours for surfaces that look like glass without a drawn face. */
export function glassColors(dark: boolean, raised: boolean): GlassColors {
  // Opacity comes as text and goes into the colour unchanged, so '0.34' gives
  // rgba(255,255,255,0.34).
  const white = (opacity: string) => `rgba(255,255,255,${opacity})`;
  if (dark) {
    // On dark ground both states are white at low opacity, and raising a surface makes its fill,
    // rim and `spec` stronger.
    return raised
      ? { fill: [white('0.34'), white('0.15')], rim: white('0.42'), spec: white('0.65'), shadow: '#000' }
      : { fill: [white('0.13'), white('0.05')], rim: white('0.16'), spec: white('0.22'), shadow: '#000' };
  }
  // On light ground a raised surface is nearly opaque white, while a resting one is a faint
  // grey-blue, darker than what surrounds it.
  return raised
    ? { fill: [white('0.98'), white('0.72')], rim: white('0.95'), spec: white('1'), shadow: '#1a1a2e' }
    : {
        fill: ['rgba(60,60,80,0.10)', 'rgba(60,60,80,0.05)'],
        rim: white('0.7'),
        spec: white('0.7'),
        shadow: '#1a1a2e',
      };
}

/** A bubble that slides to a place and stretches on the way. */
export function useLiquidSlide(start = 0) {
  const x = useAnimatedValue(start);
  // 0 at rest and 1 at the longest; kept apart from `x` because it goes out and back during a
  // single slide.
  const stretch = useAnimatedValue(0);

  /** `distance` counts in slots: longer ways take longer. */
  function go(target: number, distance = 1) {
    // One slot takes 235 ms and two take 270; from four slots on it stays at 340. A distance below
    // 1 counts as 1, so even a slide of 0 slots takes 235 ms.
    const duration = Math.min(340, 200 + 35 * Math.max(1, distance));
    // The stretch peaks after 35% of the slide, about 82 of 235 ms, and then springs back while
    // the bubble is still travelling. A further call of `go` takes both values over from where
    // they are.
    Animated.parallel([
      Animated.timing(x, {
        toValue: target,
        duration,
        easing: Easing.bezier(0.25, 1, 0.3, 1),
        useNativeDriver: NATIVE,
      }),
      Animated.sequence([
        Animated.timing(stretch, {
          toValue: 1,
          duration: 0.35 * duration,
          easing: Easing.out(Easing.quad),
          useNativeDriver: NATIVE,
        }),
        Animated.spring(stretch, { toValue: 0, friction: 6.5, tension: 150, useNativeDriver: NATIVE }),
      ]),
    ]).start();
  }

  // The move comes before the scales, because a scale placed first would also multiply the
  // distance. At full stretch the bubble is 1.22 times as wide and 0.9 times as high.
  const bubbleStyle = {
    transform: [
      { translateX: x },
      { scaleX: stretch.interpolate({ inputRange: [0, 1], outputRange: [1, 1.22] }) },
      { scaleY: stretch.interpolate({ inputRange: [0, 1], outputRange: [1, 0.9] }) },
    ],
  };
  // The raw values are handed out too, so that other parts can follow the bubble, for example with
  // `x` as the position in `splitAt`.
  return { x, stretch, go, bubbleStyle };
}

/** The share of an amount that falls to one slot: all of it with the position on the slot, none from its neighbours on. */
export function splitAt(position: Animated.Value, amount: Animated.Value, index: number, step: number) {
  // With a step of 80, slot 1 peaks at 80; at position 100 it gets 0.75 and slot 2 gets 0.25,
  // which together make the whole amount. Without the clamp, slots further away would get negative
  // shares. `step` must be positive, as an input range has to rise.
  const nearness = position.interpolate({
    inputRange: [(index - 1) * step, index * step, (index + 1) * step],
    outputRange: [0, 1, 0],
    extrapolate: 'clamp',
  });
  // The product is itself an animated node and follows both values without a render.
  return Animated.multiply(amount, nearness);
}

/** A text field on a glass screen. */
export function glassField(palette: ThemePalette): ViewStyle {
  return { backgroundColor: palette.card, borderWidth: 0 };
}

const styles = StyleSheet.create({
  button: { borderRadius: 14 },
  gloss: {
    alignItems: 'center',
    justifyContent: 'center',
    paddingVertical: 13,
    borderRadius: 14,
    borderWidth: 1,
    borderColor: 'rgba(255,255,255,0.38)',
  },
  label: { color: '#ffffff', fontSize: 15, fontWeight: '700' },
  centred: { alignItems: 'center', justifyContent: 'center' },
});
