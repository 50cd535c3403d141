import { useCallback, useEffect, useMemo, useRef, useState, type ReactNode } from 'react';
import { type FlatList, StyleSheet, Text, View, type ViewToken } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { FeedEnd } from '#/components/feed/FeedEnd';
import { FeedTabs } from '#/components/feed/FeedTabs';
import { PullRope } from '#/components/feed/PullRope';
import { Fade } from '#/components/motion/Fade';
import { IconButton } from '#/components/IconButton';
import { Empty } from '#/components/page/Empty';
import { outOfReach } from '#/components/page/outOfReach';
import { useTheme } from '#/components/theme';
import { useLast } from '#/components/useLast';
import { useShown } from '#/components/useShown';
import type { MomentPost } from '#/contract/moments';
import { TAB_H } from '#/lib/brand';
import { memo } from '#/lib/memo';
import { setFeedFocus } from '#/lib/moments/cardFocus';
import { createClipPool, type ClipPool } from '#/lib/moments/clipPool';
import { VISUAL_VIEWABILITY } from '#/lib/moments/viewTracker';
import type { Person } from '#/lib/person';
import { FOR_YOU, MOMENT_FEEDS } from '#/lib/posts/customFeeds';
import { isOpenOnPost, noteOpenOnPost } from '#/lib/posts/openOnPost';
import { useOnPostDeleted } from '#/lib/posts/postEvents';
import { createStore, type Store, useStore } from '#/lib/store';
import { useOwned } from '#/platform/useOwned';
import { createVideoPlayer } from '#/platform/video';
import type { Session } from '#/sessionStore';
import { FeedDialogs } from '../feeds/FeedDialogs';
import { useCustomFeeds } from '../feeds/useCustomFeeds';
import { MomentSheets, type MomentSheet } from './card/MomentSheets';
import { clipAddress, focusOn, NOTHING_SEEN, seenAmong, sightChanges, type Seen } from './feed/focusRule';
import { createMomentsFeed, type MomentsFeed } from './feed/momentsFeed';
import { PostingCard } from './feed/PostingCard';
import { createTagPage, type TagPage } from './feed/tagPage';
import { VisualCard, type CardActions } from './feed/VisualCard';
import { VisualTagScreen } from './feed/VisualTagScreen';
import { useHushed } from './useHushed';
import { MomentViewer, type MomentViewerItem } from './viewer/MomentViewer';

interface Props {
  session: Session;
  onOpenUser: (person: Person) => void;
  onCreate: () => void;
  /** Videos play only while it is true. */
  visible?: boolean;
}

const NEAR_END = 800;
const END_H = 260;
const PLAYERS = 2;

type Viewable = { viewableItems: ViewToken<MomentPost>[] };

/** Photos and videos to scroll through; of the videos in sight the first one plays. */
export const VisualFeedScreen = memo(function VisualFeedScreen(props: Props) {
  const { session, onOpenUser, onCreate, visible = true } = props;
  const { token, user } = session;
  const { bg } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const list = useRef<FlatList<MomentPost>>(null);
  const [feed] = useState(createMomentsFeed);
  const [tags] = useState(() => createTagPage(feed.getToken));
  const [seen] = useState(() => ({ list: createStore(NOTHING_SEEN), tag: createStore(NOTHING_SEEN) }));
  const { pool } = useOwned(makeDeck);
  const { posts, more, missed, feed: active } = useStore(feed.state);
  const tagView = useStore(tags.state);
  // Comes before `useCustomFeeds`, which asks for the user's own feeds with the token set here.
  useEffect(() => void feed.start(token), [feed, token]);
  const feeds = useCustomFeeds(MOMENT_FEEDS, token, feed);
  const [muted, setMuted] = useState(false);
  const [sheet, setSheet] = useState<MomentSheet | null>(null);
  const [viewed, setViewed] = useState<MomentViewerItem | null>(null);
  const isHere = useShown(visible);

  useEffect(() => feed.dispose, [feed]);
  useOnPostDeleted(
    useCallback(
      (id: string) => {
        feed.remove(id);
        tags.remove(id);
      },
      [feed, tags],
    ),
  );
  const source = tagView ? 'tag' : active === FOR_YOU ? 'foryou' : 'custom';
  useEffect(() => feed.tracker.setSource(source), [feed, source]);
  useEffect(() => feed.tracker.setShown(visible), [feed, visible]);

  const act = useMemo<CardActions>(
    () => ({
      pool,
      tracker: feed.tracker,
      openSheet: setSheet,
      openViewer(item) {
        // A tap waits for a second one: by then the user may be on another tab.
        if (isHere.current) setViewed(item);
      },
      openUser(post) {
        feed.tracker.act(post, 'profile');
        onOpenUser(post.author);
      },
      openTag(tag) {
        seen.tag.set(NOTHING_SEEN);
        tags.open(tag);
      },
      toggleMute: () => setMuted((now) => !now),
    }),
    [pool, feed, tags, seen, isHere, onOpenUser],
  );
  const renderItem = useCallback(
    ({ item }: { item: MomentPost }) => <VisualCard post={item} token={token} muted={muted} act={act} />,
    [token, muted, act],
  );
  const onListSeen = useCallback(
    (report: Viewable) => {
      seen.list.set(seenAmong(report.viewableItems));
      const indices = report.viewableItems.map(({ index }) => index ?? -1);
      if (indices.length > 0) feed.reach(Math.min(...indices), Math.max(...indices));
    },
    [feed, seen],
  );
  const onTagSeen = useCallback((report: Viewable) => seen.tag.set(seenAmong(report.viewableItems)), [seen]);
  const nearEnd = useNearEnd(feed);

  const toTop = () => list.current?.scrollToOffset({ offset: 0, animated: false });
  const showCard = () => list.current?.scrollToOffset({ offset: 0, animated: true });
  async function again() {
    // The reply may take long: the end of the list, which was pressed, goes at once.
    feed.state.set((held) => ({ ...held, more: true }));
    toTop();
    await feed.load();
    toTop();
  }
  // Whoever is busy with something over the list keeps their place in it.
  const isBusy = sheet !== null || viewed !== null;
  useEffect(() => (isBusy ? noteOpenOnPost() : undefined), [isBusy]);
  const space = TAB_H + bottom;
  return (
    <View style={styles.screen}>
      <View {...outOfReach(tagView !== null)} style={styles.fill}>
        <PullRope
          style={{ backgroundColor: bg }}
          scrollRef={list}
          data={posts ?? []}
          keyExtractor={idOf}
          renderItem={renderItem}
          onRefresh={again}
          {...nearEnd}
          onViewableItemsChanged={onListSeen}
          viewabilityConfig={VISUAL_VIEWABILITY}
          showsVerticalScrollIndicator={false}
          ListHeaderComponent={
            <Header onCreate={onCreate}>
              {/* While a card is lifted above a sheet, the lower end of the tabs would stay in sight. */}
              <Fade shown={sheet?.kind !== 'comments' && sheet?.kind !== 'share'}>
                <FeedTabs
                  feeds={feeds.shown.feeds}
                  active={active}
                  onSelect={(id) => (id === active ? again() : feed.choose(id))}
                  onAdd={() => feeds.openEditor(null)}
                  onMenu={feeds.openMenu}
                />
              </Fade>
              <PostingCard
                onPosted={(post) => void feed.addPosted(post).then(showCard)}
                onStuck={() => visible && !isOpenOnPost() && !tagView && showCard()}
              />
            </Header>
          }
          ListEmptyComponent={<Empty loading={!posts}>{emptyText(active, missed)}</Empty>}
          ListFooterComponent={
            !more && posts && posts.length > 0 ? (
              <View style={{ paddingBottom: space + 20 }}>
                <FeedEnd height={END_H} onAgain={() => void again()} />
              </View>
            ) : (
              <View style={{ height: space + 40 }} />
            )
          }
        />
      </View>
      <VisualTagScreen
        view={tagView}
        onClose={tags.close}
        onLoadMore={tags.more}
        renderItem={renderItem}
        extraData={muted}
        onViewableItemsChanged={onTagSeen}
        viewabilityConfig={VISUAL_VIEWABILITY}
      />
      <FocusKeeper {...{ feed, tags, seen, pool, muted }} plays={visible} />
      <MomentSheets
        sheet={sheet}
        onSheet={setSheet}
        place="feed"
        token={token}
        me={user.username}
        onOpenUser={onOpenUser}
        onFeedback={(post, interested) => {
          if (!interested) tags.remove(post.id);
          feed.feedback(post, interested);
        }}
        onReported={(id) => {
          tags.remove(id);
          feed.reported(id);
        }}
      />
      <MomentViewer item={viewed} token={token} tracker={feed.tracker} onClose={() => setViewed(null)} />
      <FeedDialogs
        feeds={feeds}
        kind="moments"
        question="What do you want to see?"
        beforeDelete="Only this Moments feed is removed. Your other feeds, and the posts themselves, are not touched."
      />
    </View>
  );
});

const idOf = ({ id }: MomentPost) => id;

function emptyText(feed: string, missed: boolean): string {
  if (missed) return "The Moments couldn't be loaded.\nPull down to try again.";
  return feed === FOR_YOU
    ? 'No posts yet.\nTap + to share a photo or video.'
    : 'Nothing about this yet.\nWhen people post Moments about it, they show up here.';
}

function Header({ onCreate, children }: { onCreate: () => void; children: ReactNode }) {
  const { text } = useTheme();
  return (
    <>
      <View style={styles.titleRow}>
        <Text accessibilityRole="header" style={[styles.title, { color: text }]}>
          Moments
        </Text>
        <IconButton icon="plus" label="New Moment" onPress={onCreate} />
      </View>
      {children}
    </>
  );
}

/** The players that all cards share. */
function makeDeck(): { pool: ClipPool; release: () => void } {
  const players = Array.from({ length: PLAYERS }, () => {
    const player = createVideoPlayer(null, { bufferAhead: 6 });
    player.loop = true;
    player.muted = true;
    player.timeUpdateInterval = 0.25;
    return player;
  });
  return { pool: createClipPool(players), release: () => players.forEach((player) => player.release()) };
}

/** Asks for more near the end: while the list moves, and when a short page leaves the end in sight. */
function useNearEnd(feed: MomentsFeed) {
  const at = useRef({ offset: 0, height: 0, content: 0 });
  return useMemo(() => {
    const look = (changes: Partial<(typeof at)['current']>) => {
      Object.assign(at.current, changes);
      const { offset, height, content } = at.current;
      if (height > 0 && offset + height > content - NEAR_END) void feed.loadMore();
    };
    return {
      scrollEventThrottle: 32,
      onScroll: ({ nativeEvent }: { nativeEvent: { contentOffset: { y: number } } }) =>
        look({ offset: nativeEvent.contentOffset.y }),
      onLayout: ({ nativeEvent }: { nativeEvent: { layout: { height: number } } }) =>
        look({ height: nativeEvent.layout.height }),
      onContentSizeChange: (_: number, content: number) => look({ content }),
    };
  }, [feed]);
}

interface KeeperProps {
  feed: MomentsFeed;
  tags: TagPage;
  seen: Record<'list' | 'tag', Store<Seen>>;
  pool: ClipPool;
  /** No page of the shell covers the feed. */
  plays: boolean;
  muted: boolean;
}

/**
 * Says which card plays, which video is made ready and which cards are watched. It alone follows what is in sight, so
 * nothing else is drawn.
 */
const FocusKeeper = memo(function FocusKeeper({ feed, tags, seen, pool, plays, muted }: KeeperProps) {
  const view = useStore(tags.state);
  const inList = useStore(feed.state, ({ posts }) => posts);
  const inTag = view?.posts;
  const posts = view ? view.posts : inList;
  const atList = useStore(seen.list);
  const atTag = useStore(seen.tag);
  const at = view ? atTag : atList;
  const isHushed = useHushed(muted);
  const rests = !plays || isHushed;
  useEffect(() => {
    const { focus, next } = focusOn(posts ?? [], at);
    setFeedFocus(focus?.id, rests ? null : focus?.id, next?.id);
    pool.setWant(clipAddress(focus), clipAddress(next));
  }, [posts, at, rests, pool]);
  // A visit goes on beneath the page of a hashtag, and while another feed loads that may have the same card.
  const lastList = useLast(inList);
  const watched = useRef<readonly MomentPost[]>([]);
  useEffect(() => {
    const now = [...cardsAt(lastList, atList), ...cardsAt(inTag, atTag)];
    feed.tracker.onViewableItemsChanged({ changed: sightChanges(watched.current, now) });
    watched.current = now;
  }, [lastList, atList, inTag, atTag, feed]);
  return null;
});

const cardsAt = (posts: readonly MomentPost[] | null | undefined, { ids }: Seen) =>
  (posts ?? []).filter(({ id }) => ids.includes(id));

const styles = StyleSheet.create({
  screen: { flex: 1, overflow: 'hidden' },
  fill: { flex: 1 },
  titleRow: { flexDirection: 'row', alignItems: 'center', height: 48, paddingLeft: 18, paddingRight: 4 },
  title: { flex: 1, fontSize: 20, fontWeight: '800' },
});
