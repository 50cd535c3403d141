import type { RefObject } from 'react';
import { FlatList, StyleSheet, Text } from 'react-native';
import { Empty } from '#/components/page/Empty';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { Standing } from '#/lib/comments/commentList';
import type { CommentLine } from '#/lib/comments/threads';
import { memo } from '#/lib/memo';
import type { StoryRingStatus } from '#/lib/stories/storyRingCache';
import { CommentRow, type CommentActions } from './CommentRow';

interface Props {
  list: RefObject<FlatList | null>;
  lines: readonly CommentLine[];
  standing: Standing;
  /** The list is built up from its last row, which is in sight at once. */
  fromEnd: boolean;
  actions: CommentActions;
  /** By user id. */
  rings: ReadonlyMap<string, StoryRingStatus>;
}

/** What a list without comments says. */
const REASONS = {
  loaded: 'No comments yet.\nBe the first to say something.',
  unreached: "The comments couldn't be loaded.\nThey come as soon as there is a connection.",
};
/** How many heights of the list are drawn around what is in sight. */
const WINDOW = 11;

/** The rows of the list. What is typed below doesn't draw them again. */
export const CommentLines = memo(function CommentLines({ list, lines, ...props }: Props) {
  const theme = useTheme();
  const { standing, fromEnd, actions, rings } = props;
  const { phase, reason } = standing;
  return (
    <FlatList
      key={fromEnd ? 'from the end' : 'from the top'}
      ref={list}
      inverted={fromEnd}
      data={fromEnd ? [...lines].reverse() : lines}
      extraData={rings}
      keyExtractor={({ key }) => key}
      keyboardShouldPersistTaps="handled"
      initialNumToRender={10}
      windowSize={WINDOW}
      onScrollToIndexFailed={() => undefined}
      style={styles.list}
      ListEmptyComponent={
        <Empty loading={phase === 'loading'}>
          {phase === 'loaded' || phase === 'unreached' ? REASONS[phase] : reason}
        </Empty>
      }
      renderItem={({ item: line }) => {
        if (line.kind === 'more') {
          return (
            <Touchable reach={6} onPress={() => actions.onMoreReplies(line.thread)} style={styles.more}>
              <Text style={[styles.moreText, { color: theme.text2 }]}>See more replies</Text>
            </Touchable>
          );
        }
        const { item } = line;
        const shared = { item, actions, ring: rings.get(item.author.user_id) };
        if (line.kind === 'reply') return <CommentRow {...shared} indent />;
        return <CommentRow {...shared} thread={line.key} replies={line.replies} isOpen={line.open} />;
      }}
    />
  );
});

const styles = StyleSheet.create({
  list: { flex: 1 },
  more: { alignSelf: 'flex-start', marginLeft: 95, marginVertical: 6 },
  moreText: { fontSize: 12.5, fontWeight: '600' },
});
