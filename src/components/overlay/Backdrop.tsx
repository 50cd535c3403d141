import { Pressable, StyleSheet } from 'react-native';

/** Around what has opened: a tap beside it closes it. Keys have Escape for that, so the Tab key passes it by. */
export function Backdrop({ onPress }: { onPress?: () => void }) {
  return (
    <Pressable accessibilityLabel="Close" tabIndex={-1} onPress={onPress} style={StyleSheet.absoluteFill} />
  );
}
