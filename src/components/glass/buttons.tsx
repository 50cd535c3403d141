/*
 * Offers two buttons built on `Touchable`: a wide one in a solid theme colour with a gloss
 * gradient over it, and a round one that carries an icon on `Glass`. The round one keeps a single
 * animated press amount, which its touch handlers spring between 0 and 1; the stretch of the
 * surface and the `Disperse` effect on the icon both read it, so they move together.
 */
import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { Animated, StyleSheet, Text, type StyleProp, type TextStyle, type ViewStyle } from 'react-native';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { useTheme } from '#/components/theme';
import { NATIVE } from '#/platform/motion';
import { Disperse } from './Disperse';
import { Glass } from './Glass';
import { Touchable } from '../Touchable';

interface ButtonProps {
  label?: string;
  onPress: () => void;
  disabled?: boolean;
  destructive?: boolean;
  style?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  /**
   * Takes the place of the label text, and `textStyle` then has no effect; `label` still goes to
   * the `Touchable`.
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
  // The shadow is this string with '59' added as its alpha, about 35%, so the theme colour has to
  // be in the form #rrggbb. A short hex or an rgb() value would give an invalid shadow.
  const color = destructive ? theme.notify : theme.primary;
  return (
    <Touchable
      label={label}
      pressedOpacity={0.8}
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
    </Touchable>
  );
}

interface IconButtonProps {
  /** What it does, for those who can't see the icon. */
  label: string;
  onPress: () => void;
  render: (color: string) => ReactNode;
  color?: string;
  size?: number;
  /**
   * Side of the touch area, centred on the visible circle: 44 around a circle of 36 leaves 4 on
   * each side. That area isn't scaled, so the edge stays put under the finger while the glass
   * stretches.
   */
  hitSize?: number;
}

/** A round glass button that gives like a drop when pressed. */
export function GlassIconButton({ label, onPress, render, color, size = 36, hitSize = 44 }: IconButtonProps) {
  const { text } = useTheme();
  const press = useAnimatedValue(0);
  // Returns a handler and starts nothing until it is called. The release has less friction than
  // the press, so the drop wobbles longer on its way back.
  const spring = (toValue: number, friction: number, tension: number) => () =>
    Animated.spring(press, { toValue, friction, tension, useNativeDriver: NATIVE }).start();
  // Gives scale 1 at rest and `most` when fully pressed. Wider than tall makes the drop look
  // squashed: at a press of 0.5 it is 1.07 across and 1.02 high.
  const stretch = (most: number) => press.interpolate({ inputRange: [0, 1], outputRange: [1, most] });
  return (
    <Touchable
      label={label}
      pressedOpacity={1}
      onPress={onPress}
      onPressIn={spring(1, 7, 260)}
      onPressOut={spring(0, 4.5, 170)}
      style={[styles.centred, { width: hitSize, height: hitSize, borderRadius: hitSize / 2 }]}
    >
      <Animated.View style={{ transform: [{ scaleX: stretch(1.14) }, { scaleY: stretch(1.04) }] }}>
        <Glass radius={size / 2} style={[styles.centred, { width: size, height: size }]}>
          <Disperse amount={press} render={render} color={color ?? text} spread={1.8} lens={0.07} />
        </Glass>
      </Animated.View>
    </Touchable>
  );
}

/**
 * Padding and border sit on `gloss`, inside the button, so the gradient reaches the button's
 * edges. Both layers need the same radius for their corners to meet.
 */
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
