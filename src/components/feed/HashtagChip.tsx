import { StyleSheet, Text, View } from 'react-native';
import { useTheme } from '../theme';
import { BRAND_B } from '#/lib/brand';
import { IconButton } from '../IconButton';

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
        <IconButton
          icon="close"
          label={`Remove ${tag}`}
          size={24}
          iconSize={12}
          color={theme.text2}
          strokeWidth={2.2}
          reach={8}
          onPress={onRemove}
        />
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
});
