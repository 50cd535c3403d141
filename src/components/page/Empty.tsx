import type { ReactNode } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { useTheme } from '../theme';

/** In place of a list that is empty or still loading. */
export function Empty({ loading = false, children }: { loading?: boolean; children?: ReactNode }) {
  const { text2 } = useTheme();
  return (
    <View style={styles.place}>
      {loading ? (
        <ActivityIndicator color={text2} accessibilityLabel="Loading" />
      ) : (
        <Text style={[styles.text, { color: text2 }]}>{children}</Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  place: { alignItems: 'center', paddingTop: 72, paddingHorizontal: 40 },
  text: { fontSize: 14, lineHeight: 21, textAlign: 'center' },
});
