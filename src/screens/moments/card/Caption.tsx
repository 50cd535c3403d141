import { type StyleProp, StyleSheet, Text, type TextStyle, View } from 'react-native';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { MomentPost } from '#/contract/moments';
import { captionTags, splitCaption } from '#/shared/captionTags';

interface Props {
  post: MomentPost;
  /** Absent: hashtags stand out, and lead nowhere. */
  onTag?: (tag: string) => void;
  /** The author's name stands before it. */
  named?: boolean;
  numberOfLines?: number;
  style?: StyleProp<TextStyle>;
}

export const nameOf = (post: MomentPost) =>
  post.mine ? 'You' : (post.author?.username ?? post.handle ?? '');

export function Caption({ post, onTag, named = false, numberOfLines, style }: Props) {
  const { text, primary } = useTheme();
  if (!post.caption) return null;
  return (
    <Text numberOfLines={numberOfLines} style={[{ color: text }, style]}>
      {named && <Text style={styles.strong}>{nameOf(post)} </Text>}
      {splitCaption(post.caption).map(({ text: piece, tag }, index) =>
        tag === undefined ? (
          piece
        ) : (
          <Text
            key={index}
            accessibilityRole={onTag && 'link'}
            suppressHighlighting
            onPress={onTag && (() => onTag(tag))}
            style={[styles.strong, { color: primary }]}
          >
            {piece}
          </Text>
        ),
      )}
    </Text>
  );
}

/** The tags that don't stand in the caption. */
export function ExtraTags({ post, onTag }: Required<Pick<Props, 'post' | 'onTag'>>) {
  const { primary } = useTheme();
  const written = captionTags(post.caption);
  const extra = [...new Set(post.tags)].filter((tag) => !written.includes(tag));
  if (extra.length === 0) return null;
  return (
    <View style={styles.tags}>
      {extra.map((tag) => (
        <Touchable key={tag} accessibilityRole="link" reach={4} onPress={() => onTag(tag)}>
          <Text style={[styles.tag, { color: primary }]}>#{tag}</Text>
        </Touchable>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  strong: { fontWeight: '600' },
  tags: { flexDirection: 'row', flexWrap: 'wrap', gap: 10, marginTop: 6 },
  tag: { fontSize: 13.5, fontWeight: '600' },
});
