import { StyleSheet, Text } from 'react-native';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';

interface Props {
  /** null while the count isn't known. */
  count: number | null | undefined;
  label: string;
  /** The size of the figures. */
  size?: number;
  onPress?: () => void;
}

/** One of the numbers beside a profile's picture. */
export function Stat({ count = 0, label, size = 16, onPress }: Props) {
  const theme = useTheme();
  return (
    <Touchable
      accessibilityRole={onPress ? 'button' : 'text'}
      label={count === null ? label : `${count} ${label}`}
      disabled={!onPress}
      reach={onPress && 6}
      onPress={onPress}
    >
      <Text style={[styles.count, { color: theme.text, fontSize: size }]}>{count ?? '–'}</Text>
      <Text style={[styles.label, { color: theme.text2 }]}>{label}</Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  count: { lineHeight: 19, fontWeight: '700', fontVariant: ['tabular-nums'] },
  label: { fontSize: 12.5, marginTop: 1 },
});
