import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTheme } from '#/components/theme';

interface Props {
  title: string;
  left: ReactNode;
  right?: ReactNode;
}

/** The header of the pages that lie over a group's chat: the title stays in the middle. */
export function ModalHeader({ title, left, right }: Props) {
  const { top } = useSafeAreaInsets();
  const { text } = useTheme();
  return (
    <View style={[styles.row, { paddingTop: top + 6, minHeight: top + 56 }]}>
      <View style={styles.slot}>{left}</View>
      <Text accessibilityRole="header" numberOfLines={1} style={[styles.title, { color: text }]}>
        {title}
      </Text>
      <View style={[styles.slot, styles.end]}>{right}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 6, paddingBottom: 6 },
  slot: { minWidth: 48 },
  end: { alignItems: 'flex-end' },
  title: { flex: 1, fontSize: 16.5, fontWeight: '700', textAlign: 'center' },
});
