import { Pressable, StyleSheet } from 'react-native';
import { shieldNextTap } from '#/lib/nextTap';

/**
 * Around what has opened: a tap beside it closes it, and the second tap of a double tap presses nothing beneath. Keys
 * have Escape for that, so the Tab key passes it by.
 */
export function Backdrop({ onPress }: { onPress?: () => void }) {
  function leave() {
    shieldNextTap();
    onPress?.();
  }
  return (
    <Pressable accessibilityLabel="Close" tabIndex={-1} onPress={leave} style={StyleSheet.absoluteFill} />
  );
}
