import { Animated, ScrollView, StyleSheet, Text } from 'react-native';
import { opensMenu } from '#/components/opensMenu';
import { useStoryPop } from '#/components/person/useStoryPop';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { Highlight } from '#/contract/stories';
import type { StoryOriginRect } from '#/lib/stories/avatarTap';
import { HighlightCover } from '../stories/highlights/HighlightCover';

interface Props {
  highlights?: readonly Highlight[];
  onOpen: (highlight: Highlight, rect?: StoryOriginRect) => void;
  onLongPressItem?: (highlight: Highlight) => void;
}

const RING = 64;
const COVER = 56;

/** Stories that somebody keeps on their profile. */
export function HighlightsRow({ highlights = [], onOpen, onLongPressItem }: Props) {
  if (highlights.length === 0) return null;
  return (
    <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={styles.row}>
      {highlights.map((highlight) => (
        <Circle
          key={highlight.id}
          highlight={highlight}
          onOpen={onOpen}
          onLongPress={onLongPressItem && (() => onLongPressItem(highlight))}
        />
      ))}
    </ScrollView>
  );
}

type CircleProps = Pick<Props, 'onOpen'> & { highlight: Highlight; onLongPress?: () => void };

function Circle({ highlight, onOpen, onLongPress }: CircleProps) {
  const theme = useTheme();
  const { ref, style, measure } = useStoryPop();
  const name = highlight.name || 'Highlight';
  return (
    <Touchable
      label={`${name}, highlight`}
      onPress={() => measure((rect) => onOpen(highlight, rect ?? undefined))}
      {...opensMenu(onLongPress)}
      style={styles.column}
    >
      <Animated.View ref={ref} style={[styles.ring, { borderColor: theme.hairline }, style]}>
        <HighlightCover highlight={highlight} size={COVER} />
      </Animated.View>
      <Text numberOfLines={1} style={[styles.name, { color: theme.text }]}>
        {name}
      </Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  row: { gap: 16, paddingHorizontal: 14, paddingTop: 14, paddingBottom: 6 },
  column: { width: 72, alignItems: 'center' },
  ring: {
    width: RING,
    height: RING,
    borderRadius: RING / 2,
    borderWidth: StyleSheet.hairlineWidth,
    alignItems: 'center',
    justifyContent: 'center',
  },
  name: { maxWidth: 70, fontSize: 12, marginTop: 5 },
});
