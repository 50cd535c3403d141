import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useTheme } from '#/components/theme';

/** Hides a page, and keeps it silent, until the listener wants it. */
export function SensitiveCover({ onReveal }: { onReveal: () => void }) {
  const { bg, text, fill, fillPress } = useTheme();
  return (
    <View style={[styles.cover, { backgroundColor: bg }]}>
      <Text style={[styles.title, { color: text }]}>This voice may be sensitive</Text>
      <Pressable
        accessibilityRole="button"
        onPress={onReveal}
        style={({ pressed }) => [styles.button, { backgroundColor: pressed ? fillPress : fill }]}
      >
        <Text style={[styles.label, { color: text }]}>Listen anyway</Text>
      </Pressable>
    </View>
  );
}

const styles = StyleSheet.create({
  cover: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center', gap: 18, padding: 32 },
  title: { fontSize: 18, fontWeight: '700', textAlign: 'center' },
  button: { height: 42, paddingHorizontal: 22, borderRadius: 21, justifyContent: 'center' },
  label: { fontSize: 15, fontWeight: '700' },
});
