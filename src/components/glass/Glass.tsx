/*
 * Draws a rounded surface in layers: an optional blur of what lies behind, the drawn face, then
 * the children. The face needs a size in numbers, taken from the style when it has one and
 * measured by layout otherwise. For the blur, the content behind is wrapped in `BlurTarget` and
 * its ref handed to `Glass`; both sides check `LOW_END`, so on such a device neither takes part.
 */
import { BlurTargetView, BlurView } from 'expo-blur';
import { useState, type ComponentProps, type ReactNode, type RefObject } from 'react';
import {
  Animated,
  StyleSheet,
  View,
  type LayoutChangeEvent,
  type StyleProp,
  type ViewStyle,
} from 'react-native';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { useTheme } from '#/components/theme';
import { useOnSwitch } from '#/components/useOnSwitch';
import { LOW_END } from '#/lib/device';
import { NATIVE } from '#/platform/motion';
import { GlassFace } from './Face';

interface Props {
  radius?: number;
  raised?: boolean;
  /** Taken, and without effect: every surface is drawn alike. */
  flat?: boolean;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
  /** The `BlurTarget` whose content shows blurred behind the surface. */
  blurTarget?: RefObject<View | null>;
  blurIntensity?: number;
  blurPaused?: boolean;
}

/** A translucent surface. */
export function Glass({
  radius = 20,
  raised = false,
  style,
  children,
  blurTarget,
  blurIntensity = 40,
  blurPaused = false,
}: Props) {
  const { isDark } = useTheme();
  // Starts at the end that matches `blurPaused`, so a surface mounted paused doesn't show its blur
  // first.
  const blurOpacity = useAnimatedValue(blurPaused ? 0 : 1);
  const [laidOut, setLaidOut] = useState({ w: 0, h: 0 });
  const { width, height } = StyleSheet.flatten(style) ?? {};
  // Both sides must be numbers: a width of '100%' with a height of 52 still has to be measured.
  // With a given size no layout listener is attached and the face is there on the first render.
  const given = typeof width === 'number' && typeof height === 'number' ? { w: width, h: height } : null;
  const { w, h } = given ?? laidOut;
  // Also decides `clear` for the face, so the face is told of a blur just when one is mounted
  // behind it.
  const blurred = LOW_END ? undefined : blurTarget;

  useOnSwitch(blurPaused, () => {
    // Pausing changes the opacity alone; the `BlurView` stays mounted and comes back without being
    // built again.
    const fade = blurPaused ? { toValue: 0, duration: 90 } : { toValue: 1, duration: 220 };
    Animated.timing(blurOpacity, { ...fade, useNativeDriver: NATIVE }).start();
  });

  function measure({ nativeEvent: { layout } }: LayoutChangeEvent) {
    const next = { w: Math.round(layout.width), h: Math.round(layout.height) };
    // Handing back the same object lets React skip the update. Widths of 199.6 and 200.4 both
    // round to 200, so such jitter doesn't redraw the face.
    setLaidOut((last) => (last.w === next.w && last.h === next.h ? last : next));
  }

  return (
    <View style={[{ borderRadius: radius }, style]} onLayout={given ? undefined : measure}>
      {blurred && (
        <Animated.View
          style={[StyleSheet.absoluteFill, styles.blur, { borderRadius: radius, opacity: blurOpacity }]}
        >
          <BlurView
            blurTarget={blurred}
            blurMethod="dimezisBlurView"
            blurReductionFactor={8}
            intensity={blurIntensity}
            tint={isDark ? 'dark' : 'light'}
            style={StyleSheet.absoluteFill}
          />
        </Animated.View>
      )}
      {w > 0 && h > 0 && (
        <GlassFace w={w} h={h} radius={radius} raised={raised} dark={isDark} clear={!!blurred} />
      )}
      {children}
    </View>
  );
}

/** Holds the content that a `Glass` above it blurs. */
export function BlurTarget(props: ComponentProps<typeof BlurTargetView>) {
  return LOW_END ? <View {...props} /> : <BlurTargetView {...props} />;
}

const styles = StyleSheet.create({
  blur: { overflow: 'hidden', pointerEvents: 'none' },
});
