import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { fmtMeta } from './reelFormat';

interface Props {
  caption: string;
  /** Words with blanks between them. */
  topic: string;
  views: number;
  minutesAgo: number;
  bottom: number;
}

/** What the author wrote; a tap on it shows the topics. */
export function InfoLine({ caption, topic, views, minutesAgo, bottom }: Props) {
  const { text, link, isDark } = useTheme();
  const [showsTags, setShowsTags] = useState(false);
  const tags = topic.split(/\s+/).filter(Boolean).slice(0, 3);
  return (
    <View style={[styles.info, { bottom }]}>
      {caption !== '' && (
        <Touchable
          accessibilityRole={tags.length > 0 ? 'button' : 'text'}
          pressedOpacity={tags.length > 0 ? undefined : 1}
          onPress={() => setShowsTags(!showsTags && tags.length > 0)}
          style={styles.words}
        >
          <Text numberOfLines={3} style={[styles.caption, { color: text }]}>
            {caption}
          </Text>
        </Touchable>
      )}
      {/* On Android a text always takes its touches, unless it lies in a view that takes none. */}
      <View style={styles.untouched}>
        {showsTags && (
          <Text numberOfLines={1} style={[styles.tags, { color: link }]}>
            {tags.map((tag) => `#${tag} `).join('')}
          </Text>
        )}
        <Text style={[styles.meta, { color: isDark ? 'rgba(255,255,255,0.72)' : 'rgba(10,10,10,0.62)' }]}>
          {fmtMeta(views, minutesAgo)}
        </Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  info: { position: 'absolute', left: 16, right: 86, gap: 4, pointerEvents: 'box-none' },
  // In a browser a long word would make it wider than its line.
  words: { alignSelf: 'flex-start', maxWidth: '100%' },
  caption: { fontSize: 14.5, lineHeight: 20, fontWeight: '500' },
  untouched: { gap: 4, pointerEvents: 'none' },
  tags: { fontSize: 14, fontWeight: '600' },
  meta: { fontSize: 12 },
});
