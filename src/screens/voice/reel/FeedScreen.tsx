import { useCallback, useEffect, useState } from 'react';
import {
  ActivityIndicator,
  FlatList,
  type GestureResponderEvent,
  Pressable,
  ScrollView,
  StyleSheet,
  Text,
  View,
} from 'react-native';
import type { PostView } from '#/api/postView';
import { useHidden } from '#/components/overlay/OverlayHost';
import { Empty } from '#/components/page/Empty';
import { FeedTabs } from '#/components/feed/FeedTabs';
import { useTheme } from '#/components/theme';
import { useLag } from '#/components/useLag';
import { memo } from '#/lib/memo';
import type { Person } from '#/lib/person';
import { FOR_YOU, VOICE_FEEDS } from '#/lib/posts/customFeeds';
import { PullRefresh } from '#/platform/pullRefresh';
import type { Session } from '#/sessionStore';
import { FeedEnd } from '#/components/feed/FeedEnd';
import { ReelPost } from './ReelPost';
import { FeedDialogs } from '../../feeds/FeedDialogs';
import { useCustomFeeds } from '../../feeds/useCustomFeeds';
import { pageMark, snapStyle, useReelPaging } from './useReelPaging';
import type { ReelState } from './reelQueue';
import { useReelQueue } from './useReelQueue';

interface Props {
  session: Session;
  onOpenUser: (person: Person, event?: GestureResponderEvent) => void;
  /** Nothing covers the tab. */
  visible?: boolean;
  /** The tab is the chosen one. */
  tabOn?: boolean;
}

/** Left free for the strip of feeds. */
const TOP_INSET = 58;
/** After the user has left the tab, its voice ends softly. */
const LEAVE_MS = 550;

function emptyText({ missed, feed }: ReelState): string {
  if (missed) return "The voices couldn't be loaded.\nCheck your connection and try again.";
  return feed === FOR_YOU
    ? 'No voices yet.\nListen to a few and this feed learns what you like.'
    : 'No more voices on this topic right now.\nNew ones show up here as people post about it.';
}

/** One voice fills the screen; a swipe brings the next. */
export function FeedScreen({ session, onOpenUser, visible = true, tabOn = true }: Props) {
  const theme = useTheme();
  const { token } = session;
  const [height, setHeight] = useState(0);
  const [autoScroll, setAutoScroll] = useState(false);
  const lags = useLag(tabOn, LEAVE_MS);
  const isShown = visible && (tabOn || lags);
  const { queue, pager, state } = useReelQueue(token, tabOn, height);
  useEffect(() => queue.tracker.setShown(isShown), [queue, isShown]);
  const feeds = useCustomFeeds(VOICE_FEEDS, token, queue);
  const isHidden = useHidden();
  const plays = isShown && !isHidden;
  const { posts, page, settled, more, refreshing } = state;
  const paging = useReelPaging(pager, { height, count: (posts?.length ?? 0) + 1, shown: page });

  const onFinished = useCallback(
    (postId: string) => {
      const { posts: list, page: place } = queue.state.get();
      const at = list?.findIndex(({ id }) => id === postId) ?? -1;
      if (at === place && at < (list?.length ?? 0) - 1) pager.goTo(at + 1);
    },
    [queue, pager],
  );
  const pull = (
    <PullRefresh
      refreshing={refreshing}
      onRefresh={queue.refresh}
      colors={[theme.primary]}
      tintColor={theme.primary}
      progressBackgroundColor={theme.bg}
    />
  );

  return (
    <View
      style={[styles.screen, { backgroundColor: theme.bg }]}
      onLayout={({ nativeEvent }) => setHeight(Math.round(nativeEvent.layout.height))}
    >
      {!posts || height === 0 ? (
        <View style={styles.inset}>
          <Empty loading />
        </View>
      ) : posts.length === 0 ? (
        <ScrollView refreshControl={pull} contentContainerStyle={styles.inset}>
          <Empty>{emptyText(state)}</Empty>
          <Pressable
            accessibilityRole="button"
            onPress={queue.refresh}
            style={({ pressed }) => [
              styles.refresh,
              { backgroundColor: pressed ? theme.fillPress : theme.fill },
            ]}
          >
            <Text style={[styles.refreshText, { color: theme.text }]}>Refresh</Text>
          </Pressable>
        </ScrollView>
      ) : (
        <FlatList
          {...paging}
          key={state.listKey}
          data={posts}
          keyExtractor={idOf}
          getItemLayout={(_, index) => ({ index, length: height, offset: index * height })}
          renderItem={({ item, index }) => (
            <View style={snapStyle} {...pageMark(index)}>
              <ReelPost
                post={item}
                live={plays && index === page}
                ready={Math.abs(index - settled) <= 1}
                height={height}
                topInset={TOP_INSET}
                token={token}
                me={session.user.username}
                tracker={queue.tracker}
                autoScroll={autoScroll}
                onToggleAutoScroll={setAutoScroll}
                onOpenUser={onOpenUser}
                onFinished={onFinished}
                onDeleted={queue.remove}
                onFeedback={queue.feedback}
              />
            </View>
          )}
          extraData={`${plays} ${page} ${settled} ${autoScroll}`}
          // A new footer for each length: a browser would keep the old one in view, and new posts out of it.
          ListFooterComponent={
            <Footer
              key={posts.length}
              page={posts.length}
              height={height}
              more={more}
              onAgain={queue.again}
            />
          }
          refreshControl={pull}
          showsVerticalScrollIndicator={false}
          scrollEventThrottle={16}
          initialNumToRender={2}
          maxToRenderPerBatch={2}
          updateCellsBatchingPeriod={30}
          windowSize={5}
          removeClippedSubviews={false}
          keyboardShouldPersistTaps="handled"
        />
      )}
      <View style={styles.strip}>
        <FeedTabs
          feeds={feeds.shown.feeds}
          active={state.feed}
          onSelect={queue.choose}
          onAdd={() => feeds.openEditor(null)}
          onMenu={feeds.openMenu}
        />
      </View>
      <FeedDialogs
        feeds={feeds}
        kind="voice"
        beforeDelete="Its voices and what it learned about you are removed. Other feeds are not touched."
      />
    </View>
  );
}

const idOf = ({ id }: PostView) => id;

const Footer = memo(function Footer({
  page,
  height,
  more,
  onAgain,
}: {
  page: number;
  height: number;
  more: boolean;
  onAgain: () => void;
}) {
  const { text2 } = useTheme();
  return (
    <View style={[styles.footer, { height }, snapStyle]} {...pageMark(page)}>
      {more ? (
        <ActivityIndicator color={text2} accessibilityLabel="Loading" />
      ) : (
        <FeedEnd height={height} onAgain={onAgain} />
      )}
    </View>
  );
});

const styles = StyleSheet.create({
  screen: { flex: 1, overflow: 'hidden' },
  inset: { paddingTop: TOP_INSET },
  refresh: {
    alignSelf: 'center',
    height: 40,
    paddingHorizontal: 22,
    borderRadius: 20,
    marginTop: 18,
    justifyContent: 'center',
  },
  refreshText: { fontSize: 14.5, fontWeight: '700' },
  footer: { alignItems: 'center', justifyContent: 'center' },
  strip: { position: 'absolute', top: 0, left: 0, right: 0, pointerEvents: 'box-none' },
});
