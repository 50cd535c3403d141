import { StyleSheet, Text, TextInput, View } from 'react-native';
import { useTheme } from '#/components/theme';
import { BRAND_B } from '#/lib/brand';
import { HashtagChip } from '#/components/feed/HashtagChip';
import { addTag, MAX_TAGS, readTagField } from './hashtags';

interface Value {
  tags: readonly string[];
  draft: string;
}

interface Props extends Value {
  editable?: boolean;
  onChange: (next: Value) => void;
  /** The field is being typed in, or a new tag has moved it on. */
  onEntry?: () => void;
}

/** The tags there are, and a field in which every comma or blank finishes another one. */
export function HashtagField({ tags, draft, editable = true, onChange, onEntry }: Props) {
  const theme = useTheme();
  const type = (text: string) => {
    const next = readTagField(tags, text);
    onChange(next);
    if (next.tags !== tags) onEntry?.();
  };
  const finish = () => draft && onChange({ tags: addTag(tags, draft), draft: '' });
  return (
    <View style={styles.row}>
      {tags.map((tag) => (
        <HashtagChip
          key={tag}
          tag={tag}
          onRemove={() => editable && onChange({ tags: tags.filter((other) => other !== tag), draft })}
        />
      ))}
      {tags.length < MAX_TAGS && (
        <View style={styles.entry}>
          <Text style={styles.hash}>#</Text>
          <TextInput
            accessibilityLabel="Hashtags"
            value={draft}
            editable={editable}
            onChangeText={type}
            onSubmitEditing={finish}
            onBlur={finish}
            onFocus={onEntry}
            blurOnSubmit={false}
            returnKeyType="done"
            autoCapitalize="none"
            autoCorrect={false}
            placeholder={tags.length === 0 ? 'Type a word, then a comma' : 'another word, then comma'}
            placeholderTextColor={theme.text3}
            style={[styles.input, { color: theme.text }]}
          />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  entry: { flexDirection: 'row', alignItems: 'center', flexGrow: 1, minWidth: 200, height: 40 },
  hash: { color: BRAND_B, fontSize: 16, fontWeight: '700', marginRight: 4 },
  input: { flex: 1, height: 40, padding: 0, fontSize: 15 },
});
