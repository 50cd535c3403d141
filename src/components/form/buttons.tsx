/*
 * Draws the three kinds of button that forms use: a gradient one that can show a spinner, a plain
 * filled one, and a bare text link. The two filled ones share a layering: an outer view carries
 * the press scale and the dimming, a Pressable inside it takes the touches, and the innermost view
 * carries the entrance style. The press spring links the layers, as the Pressable's in and out
 * events drive the scale of the view around it.
 */
import type { ComponentProps } from 'react';
import { LinearGradient } from 'expo-linear-gradient';
import {
  Animated,
  Pressable,
  StyleSheet,
  Text,
  ActivityIndicator,
  type StyleProp,
  type ViewStyle,
} from 'react-native';
import { usePressSpring } from '#/components/motion/usePressSpring';
import { Reach } from '#/components/Reach';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { BRAND_A, BRAND_B } from '#/lib/brand';

const LEAST = 0.95;

interface ButtonProps {
  title: string;
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
}

/**
 * Shared by both filled buttons. `disabled` blocks presses and dims the button.
 */
interface MainProps extends ButtonProps {
  disabled?: boolean;
  /** Moves what is drawn; touches are taken where the button comes to rest, and `reach` above it. */
  entrance?: ComponentProps<typeof Animated.View>['style'];
  /**
   * Extends the touch area upwards only, through the top hit slop; 0 adds nothing.
   */
  reach?: number;
}

export function PrimaryButton({
  title,
  onPress,
  loading = false,
  disabled = false,
  style,
  entrance,
  reach = 0,
}: MainProps & { loading?: boolean }) {
  // Loading counts as disabled, so a second press can't go through while the first is at work.
  // Screen readers still get the two apart, since `busy` follows `loading` alone.
  const off = loading || disabled;
  const press = usePressSpring(LEAST);
  // `style` comes last in the list, so a `transform` in it would replace the press scale rather
  // than add to it. Margins and sizes belong there; movement belongs in `entrance`.
  return (
    <Animated.View
      style={[styles.primary, off && styles.off, { transform: [{ scale: press.scale }] }, style]}
    >
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={title}
        accessibilityState={{ disabled: off, busy: loading }}
        disabled={off}
        onPress={onPress}
        onPressIn={press.in}
        onPressOut={press.out}
        hitSlop={{ top: reach }}
      >
        {reach > 0 && <Reach around={{ top: reach }} />}
        <Animated.View style={entrance}>
          <LinearGradient
            colors={[BRAND_A, BRAND_B]}
            start={{ x: 0, y: 0 }}
            end={{ x: 1, y: 1 }}
            style={styles.button}
          >
            {loading ? (
              <ActivityIndicator color="#ffffff" />
            ) : (
              <Text style={styles.primaryText}>{title}</Text>
            )}
          </LinearGradient>
        </Animated.View>
      </Pressable>
    </Animated.View>
  );
}

/**
 * Has no loading state: a caller that must block repeated presses passes `disabled`. The fill
 * depends on `pressed`, hence the render function as the Pressable's child. `entrance` is merged
 * after the fill in the same view, so a background colour in it would win over both fills.
 */
export function GhostButton({ title, onPress, disabled = false, style, entrance, reach = 0 }: MainProps) {
  const theme = useTheme();
  const press = usePressSpring(LEAST);
  return (
    <Animated.View style={[disabled && styles.off, { transform: [{ scale: press.scale }] }, style]}>
      <Pressable
        accessibilityRole="button"
        disabled={disabled}
        onPress={onPress}
        onPressIn={press.in}
        onPressOut={press.out}
        hitSlop={{ top: reach }}
      >
        {({ pressed }) => (
          <>
            {reach > 0 && <Reach around={{ top: reach }} />}
            <Animated.View
              style={[styles.button, { backgroundColor: pressed ? theme.fillPress : theme.card }, entrance]}
            >
              <Text style={[styles.ghostText, { color: theme.text }]}>{title}</Text>
            </Animated.View>
          </>
        )}
      </Pressable>
    </Animated.View>
  );
}

export function LinkButton({ title, onPress }: ButtonProps) {
  const theme = useTheme();
  return (
    <Touchable reach={6} onPress={onPress}>
      <Text style={[styles.link, { color: theme.primary }]}>{title}</Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  primary: { marginTop: 8 },
  off: { opacity: 0.45 },
  button: { height: 52, borderRadius: 26, alignItems: 'center', justifyContent: 'center' },
  primaryText: { color: '#ffffff', fontSize: 16, fontWeight: '700' },
  ghostText: { fontSize: 15, fontWeight: '600' },
  link: { fontSize: 13, fontWeight: '600' },
});
