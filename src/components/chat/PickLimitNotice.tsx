import { StyleSheet, Text, View } from 'react-native';
import { useTheme } from '../theme';

/** Above the composer, when more was picked or written than one message takes. */
export function PickLimitNotice({ text }: { text: string }) {
  const theme = useTheme();
  return (
    <View aria-live="polite" style={styles.place}>
      {text !== '' && (
        <Text style={[styles.pill, { backgroundColor: theme.fill, color: theme.text }]}>{text}</Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  place: { alignItems: 'center', paddingHorizontal: 16, pointerEvents: 'none' },
  pill: {
    fontSize: 12.5,
    fontWeight: '600',
    borderRadius: 16,
    overflow: 'hidden',
    paddingHorizontal: 14,
    paddingVertical: 7,
    marginBottom: 6,
  },
});
