import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { keepsWriting } from '#/platform/focus';

/** A phone counts 300 ms between two taps, and the second one is pressed for a moment, too. */
const DOUBLE_TAP_MS = 400;

/** Lies over what has just come up: the second tap of a double tap must not press anything there. */
export function DoubleTapShield({ bottom = 0 }: { bottom?: number }) {
  const [isUp, setUp] = useState(true);
  useEffect(() => {
    const timer = setTimeout(() => setUp(false), DOUBLE_TAP_MS);
    return () => clearTimeout(timer);
  }, []);
  return isUp && <View {...keepsWriting} style={[styles.shield, { bottom }]} />;
}

const styles = StyleSheet.create({
  shield: { ...StyleSheet.absoluteFill, zIndex: 1000, elevation: 1000 },
});
