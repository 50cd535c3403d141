/*
 * Wraps an icon in a scale that dips and springs back on each switch. `pop` builds the motion and
 * leaves starting it to the caller, so other icons can run it on a scale of their own.
 */
import type { ReactNode } from 'react';
import { Animated, Easing } from 'react-native';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { useOnSwitch } from '#/components/useOnSwitch';
import { NATIVE } from '#/platform/motion';

/** Gives its icon a small pop whenever it switches on or off. */
export function PopIcon({ active, children }: { active: boolean; children: ReactNode }) {
  const scale = useAnimatedValue(1);
  useOnSwitch(active, () => {
    // Back to full size first, so that quick switching doesn't dip from an already shrunken icon.
    scale.setValue(1);
    pop(scale, active).start();
  });
  return <Animated.View style={{ transform: [{ scale }] }}>{children}</Animated.View>;
}

/** Shrinks and springs back, deeper when switching on. */
export function pop(scale: Animated.Value, on: boolean): Animated.CompositeAnimation {
  scale.stopAnimation();
  // Switching on shrinks to 0.55 and off to 0.78.
  const dip = on ? { toValue: 0.55, duration: 90 } : { toValue: 0.78, duration: 80 };
  // The lower damping when switching on makes the icon bounce longer before it rests at 1.
  const spring = on ? { stiffness: 340, damping: 9 } : { stiffness: 300, damping: 14 };
  return Animated.sequence([
    Animated.timing(scale, { ...dip, easing: Easing.out(Easing.quad), useNativeDriver: NATIVE }),
    Animated.spring(scale, { ...spring, toValue: 1, mass: 0.7, useNativeDriver: NATIVE }),
  ]);
}
