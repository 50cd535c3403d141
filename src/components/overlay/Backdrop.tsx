import { Pressable, StyleSheet } from 'react-native';
import { keepSecondTap } from '#/lib/secondTap';

/**
 * Around what has opened: a tap beside it closes it, and the second tap of a double tap presses nothing beneath. Keys
 * have Escape for that, so the Tab key passes it by.
 */
export function Backdrop({ onPress }: { onPress?: () => void }) {
  function leave() {
    keepSecondTap();
    onPress?.();
  }
  return (
    <Pressable accessibilityLabel="Close" tabIndex={-1} onPress={leave} style={StyleSheet.absoluteFill} />
  );
}
