import { StyleSheet, Text, TextInput, View } from 'react-native';
import { HashtagChip } from '#/components/feed/HashtagChip';
import { useTheme } from '#/components/theme';
import { BRAND_B } from '#/lib/brand';
import { captionTags, MAX_TAGS, mergeTags } from '#/shared/captionTags';
import { addTag, typeTags, type TagEntry } from './momentDraft';

interface Props extends TagEntry {
  caption: string;
  onChange: (next: (now: TagEntry) => TagEntry) => void;
  onFocus: () => void;
}

/** The caption's tags, the extra ones, and a field for more. */
export function TagRow({ caption, extra, draft, onChange, onFocus }: Props) {
  const theme = useTheme();
  const written = captionTags(caption);
  const count = mergeTags(caption, extra).length;
  const isFull = count >= MAX_TAGS;
  const finish = () => onChange((now) => ({ extra: addTag(caption, now.extra, now.draft), draft: '' }));
  return (
    <>
      <View style={styles.row}>
        {written.map((tag) => (
          <HashtagChip key={tag} tag={tag} />
        ))}
        {extra
          .filter((tag) => !written.includes(tag))
          .map((tag) => (
            <HashtagChip
              key={tag}
              tag={tag}
              onRemove={() =>
                onChange((now) => ({ ...now, extra: now.extra.filter((other) => other !== tag) }))
              }
            />
          ))}
        {!isFull && (
          <View style={styles.entry}>
            <Text style={styles.hash}>#</Text>
            <TextInput
              accessibilityLabel="Tags"
              value={draft}
              onChangeText={(text) => onChange((now) => typeTags(caption, now.extra, text))}
              onSubmitEditing={finish}
              onBlur={finish}
              onFocus={onFocus}
              submitBehavior="submit"
              returnKeyType="done"
              autoCapitalize="none"
              autoCorrect={false}
              placeholder={count > 0 ? 'another word, then comma' : 'Add a tag, then a comma'}
              placeholderTextColor={theme.text3}
              style={[styles.input, { color: theme.text }]}
            />
          </View>
        )}
      </View>
      <Text style={[styles.count, { color: theme.text3 }]}>
        {isFull ? `${MAX_TAGS} tags — that's the limit` : `${count}/${MAX_TAGS} tags`}
      </Text>
    </>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  entry: { flexDirection: 'row', alignItems: 'center', flexGrow: 1, minWidth: 200, height: 40 },
  hash: { color: BRAND_B, fontSize: 16, fontWeight: '700', marginRight: 4 },
  input: { flex: 1, height: 40, padding: 0, fontSize: 15 },
  count: { fontSize: 12.5, marginTop: 6 },
});
