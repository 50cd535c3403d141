import { useCallback, useEffect, useMemo, useRef, useState, type ReactNode } from 'react';
import { type FlatList, type LayoutChangeEvent, View, type ViewToken } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { FeedEnd } from '#/components/feed/FeedEnd';
import { PostingFailure } from '#/components/feed/PostingFailure';
import { PostingProgressCard } from '#/components/feed/PostingProgressCard';
import { PullRope } from '#/components/feed/PullRope';
import { Enter } from '#/components/motion/Enter';
import { Empty } from '#/components/page/Empty';
import { StoryRow } from '#/components/person/StoryRow';
import { useTheme } from '#/components/theme';
import { TAB_H } from '#/lib/brand';
import { memo } from '#/lib/memo';
import { useMyFace } from '#/lib/myFace';
import type { Person } from '#/lib/person';
import { storyPosting, type StoryPostJob, useStoryPosting } from '#/lib/posting/storyPosting';
import { unsharedVoices } from '#/lib/posting/unsharedVoices';
import { voiceProcessing } from '#/lib/posting/voicePosting';
import type { FeedbackKind } from '#/lib/posts/feedTracker';
import { useOnPostDeleted } from '#/lib/posts/postEvents';
import { useStore } from '#/lib/store';
import type { StoryOriginRect } from '#/lib/stories/avatarTap';
import type { StoryOpenRequest } from '#/lib/stories/openRequest';
import { preloadUri } from '#/lib/voice/audio';
import { mediaUrl } from '#/media';
import { onActivity } from '#/platform/appState';
import type { Session } from '#/sessionStore';
import { useTrackedCells } from '../card/trackedCells';
import { VoicePost } from '../card/VoicePost';
import { SuggestedAccountsRow } from '../SuggestedAccountsRow';
import { createHomeFeed, homeRows, trayOf, type HomeFeed, type HomeRow } from './homeFeed';

interface Props {
  session: Session;
  onOpenUser: (person: Person) => void;
  onCreateStory: () => void;
  onOpenStory: (request: StoryOpenRequest) => void;
  renderHeader?: () => ReactNode;
  onVoiceProcessingDone: () => void;
  /** Loads the stories again at each change. */
  storyRefreshKey?: number;
}

interface ListProps extends Props {
  feed: HomeFeed;
}

const NEAR_END = 600;
const END_H = 260;
const UNREACHED = "The voices couldn't be loaded.\nPull down to try again.";
const VIEWABLE = { itemVisiblePercentThreshold: 30 };

/** Stories, and below them the voices of the people one follows and everybody else. */
export const HomeScreen = memo(function HomeScreen({
  visible = true,
  ...rest
}: Props & { visible?: boolean }) {
  const [feed] = useState(createHomeFeed);
  useEffect(() => {
    feed.setShown(visible);
    if (!visible) return undefined;
    feed.renewAges();
    return onActivity((now) => now === 'active' && feed.renewAges());
  }, [feed, visible]);
  return <HomeList {...rest} feed={feed} />;
});

/** Changing between tabs doesn't draw it again. */
const HomeList = memo(function HomeList(props: ListProps) {
  const { feed, session, onOpenUser, storyRefreshKey = 0 } = props;
  const { token, user } = session;
  const { bg } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const list = useRef<FlatList<HomeRow>>(null);
  const { missed, posts, more, refreshKey } = useStore(feed.state);
  const rows = useMemo(() => homeRows(posts), [posts]);

  useEffect(() => feed.dispose, [feed]);
  useEffect(() => void feed.load(token), [feed, token]);
  const [firstKey] = useState(storyRefreshKey);
  useEffect(() => {
    if (storyRefreshKey !== firstKey) void feed.loadStories();
  }, [feed, storyRefreshKey, firstKey]);
  useOnPostDeleted(feed.remove);

  const onFeedback = useCallback(
    (id: string, kind: FeedbackKind) => kind !== 'interested' && feed.remove(id),
    [feed],
  );
  const renderItem = useCallback(
    ({ item }: { item: HomeRow }) =>
      item.kind === 'suggested' ? (
        <>
          {/* Not among the posts kept from the last start: the people would be asked for twice. */}
          {refreshKey > 0 && (
            <SuggestedAccountsRow token={token} onOpenUser={onOpenUser} refreshKey={refreshKey} />
          )}
        </>
      ) : (
        <Enter index={Math.min(2 + item.index, 5)} from={120}>
          <VoicePost
            post={item.post}
            token={token}
            me={user.username}
            onOpenUser={onOpenUser}
            onDeleted={feed.remove}
            onFeedback={onFeedback}
            tracker={feed.tracker}
          />
        </Enter>
      ),
    [feed, token, user.username, onOpenUser, onFeedback, refreshKey],
  );
  const cells = useTrackedCells(feed.tracker, rowOf);

  function again() {
    feed.state.set((held) => ({ ...held, more: true }));
    void feed.load(token, true);
    list.current?.scrollToOffset({ offset: 0, animated: false });
  }

  const space = TAB_H + bottom;
  return (
    <PullRope
      style={{ backgroundColor: bg }}
      scrollRef={list}
      data={rows}
      keyExtractor={keyOf}
      renderItem={renderItem}
      {...cells}
      onRefresh={() => feed.load(token, true)}
      onScroll={(event) => {
        feed.tracker.onScroll(event);
        const { contentOffset, layoutMeasurement, contentSize } = event.nativeEvent;
        const isNearEnd = contentOffset.y + layoutMeasurement.height > contentSize.height - NEAR_END;
        if (isNearEnd) void feed.loadMore();
        feed.noteTop(contentOffset.y < 1);
      }}
      scrollEventThrottle={100}
      onLayout={({ nativeEvent }: LayoutChangeEvent) => feed.tracker.setViewport(nativeEvent.layout.height)}
      onViewableItemsChanged={preloadVisible}
      viewabilityConfig={VIEWABLE}
      showsVerticalScrollIndicator={false}
      ListHeaderComponent={<Header {...props} />}
      ListEmptyComponent={
        <Empty loading={!posts}>
          {missed ? UNREACHED : 'No voice notes yet.\nTap + to record the first one.'}
        </Empty>
      }
      ListFooterComponent={
        !more && rows.length > 0 ? (
          <View style={{ paddingBottom: space + 20 }}>
            <FeedEnd height={END_H} onAgain={again} />
          </View>
        ) : (
          <View style={{ height: space + 40 }} />
        )
      }
    />
  );
});

const keyOf = ({ key }: HomeRow) => key;

function preloadVisible({ viewableItems }: { viewableItems: ViewToken<HomeRow>[] }): void {
  for (const { item } of viewableItems) {
    if (item.kind === 'post' && item.post.mediaId) preloadUri(mediaUrl(item.post.mediaId));
  }
}

const rowOf = (row: HomeRow) => (row.kind === 'post' ? row : null);

function Header({ feed, ...props }: ListProps) {
  const { session, onCreateStory, onOpenStory } = props;
  const story = useStoryPosting();
  const { groups } = useStore(feed.state);
  const face = useMyFace();
  const { own, others, entries } = trayOf(groups, session.user, face);

  function open(index: number, rect: StoryOriginRect | null) {
    const group = index === 0 ? own : others[index - 1];
    if (group) onOpenStory({ items: group.items, author: group.author, mine: index === 0, rect });
    else if (index === 0) onCreateStory();
  }

  return (
    <>
      <Enter index={0}>{props.renderHeader?.()}</Enter>
      <Enter index={1}>
        <StoryRow
          stories={entries}
          posting={story !== null && !story.error}
          hasStory={own !== null}
          onOpen={open}
          onAddNew={onCreateStory}
        />
      </Enter>
      <VoiceProcessingCard onDone={props.onVoiceProcessingDone} />
      <UnsharedVoiceCard owner={session.user.user_id} />
      {story && <StoryUploadCard key={story.id} job={story} />}
    </>
  );
}

function VoiceProcessingCard({ onDone }: { onDone: () => void }) {
  const post = useStore(voiceProcessing);
  if (!post) return null;
  const { id, stage, progress, elapsedSeconds, etaSeconds, done } = post;
  const shown = { stage, progress, elapsedSeconds, etaSeconds, done };
  return <PostingProgressCard key={id} {...shown} onFinished={onDone} />;
}

function UnsharedVoiceCard({ owner }: { owner: string }) {
  const voice = useStore(unsharedVoices, (all) => all.find((each) => each.owner === owner));
  if (!voice) return null;
  const { error, answer } = voice;
  return <PostingFailure error={error} onRetry={() => answer(true)} onDiscard={() => answer(false)} />;
}

function StoryUploadCard({ job: { stage, startedAt, progress, error } }: { job: StoryPostJob }) {
  const [now, setNow] = useState(clock);
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(timer);
  }, []);
  if (error) {
    return <PostingFailure error={error} onRetry={storyPosting.retry} onDiscard={storyPosting.discard} />;
  }
  const elapsedSeconds = Math.max(0, (now - startedAt) / 1000);
  return <PostingProgressCard {...{ stage, progress, elapsedSeconds }} />;
}

const clock = () => Date.now();
