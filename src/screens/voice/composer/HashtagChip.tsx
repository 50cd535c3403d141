import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { Reach } from '#/components/Reach';
import { useTheme } from '#/components/theme';
import { BRAND_B } from '#/lib/brand';

interface Props {
  tag: string;
  /** Without it the chip only shows the tag. */
  onRemove?: () => void;
}

export function HashtagChip({ tag, onRemove }: Props) {
  const theme = useTheme();
  return (
    <View style={[styles.chip, { backgroundColor: theme.fill }, onRemove && styles.removable]}>
      <Text numberOfLines={1} style={[styles.tag, { color: theme.text }]}>
        <Text style={{ color: BRAND_B }}>#</Text>
        {tag}
      </Text>
      {onRemove && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`Remove ${tag}`}
          hitSlop={8}
          onPress={onRemove}
          style={styles.remove}
        >
          <Reach around={8} />
          <Icon name="close" size={12} color={theme.text2} strokeWidth={2.2} />
        </Pressable>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    maxWidth: '100%',
    height: 32,
    borderRadius: 16,
    paddingHorizontal: 12,
  },
  removable: { paddingRight: 4 },
  tag: { flexShrink: 1, fontSize: 14, fontWeight: '600' },
  remove: { width: 24, height: 24, alignItems: 'center', justifyContent: 'center' },
});
