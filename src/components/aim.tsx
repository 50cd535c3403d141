import { StyleSheet, View } from 'react-native';
import { keepsWriting } from '#/platform/focus';
import { useAfter } from './useAfter';

/** People need so long to see that something has changed, and to hold back the finger. */
const SEEN_MS = 500;
/** So long a layer slides in or out before. */
const SLIDES_MS = 250;

/** Lies over what has come or gone by itself: whoever taps now has aimed at what was there before. */
export function AimShield() {
  return !useAfter(SLIDES_MS + SEEN_MS) && <View {...keepsWriting} style={styles.shield} />;
}

const styles = StyleSheet.create({
  shield: { ...StyleSheet.absoluteFill, zIndex: 1000, elevation: 1000 },
});
