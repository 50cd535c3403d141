import { useCallback, useEffect, useMemo, useRef, useState, type ReactElement } from 'react';
import { Animated } from 'react-native';
import type { PostView } from '#/api/postView';
import { PullRope } from '#/components/feed/PullRope';
import { useFadeIn } from '#/components/motion/useFadeIn';
import { Empty } from '#/components/page/Empty';
import { useInSight } from '#/components/page/inSight';
import { useCoveredWithin } from '#/components/page/openPages';
import type { MomentPost } from '#/contract/moments';
import type { Person } from '#/lib/person';
import { createFeedTracker, type FeedTracker } from '#/lib/posts/feedTracker';
import type { ProfileTab, TabLists } from '#/lib/profiles/tabLists';
import { UNREACHED } from '#/lib/unreached';
import { MomentsFeedPage } from '../moments/MomentsFeedPage';
import { useTrackedCells } from '../voice/card/trackedCells';
import { VoicePost } from '../voice/card/VoicePost';
import { MomentRow, momentRows, type MomentRowItem } from './MomentRow';

interface Props extends TabLists {
  tab: ProfileTab;
  /** Of the tabs without anything in them. */
  emptyTexts: Readonly<Record<ProfileTab, string>>;
  /** Scrolls with the list. */
  header: ReactElement;
  token: string;
  /** The viewer's username. */
  me: string;
  onOpenUser: (person: Person) => void;
  onDeleted: (id: string) => void;
  onRefresh: () => unknown;
  /** The end of a tab comes near. */
  onMore: (tab: ProfileTab) => void;
  /** Room below the last row. */
  bottom: number;
  /** Only the first row is drawn, while the page slides in. */
  short?: boolean;
  /** The page is on show, perhaps beneath another one. */
  visible: boolean;
}

interface PostItem {
  id: string;
  post: PostView;
  index: number;
}
type Item = PostItem | MomentRowItem;

const MISSED = "This couldn't be loaded.\nPull down to try again.";
const rowOf = (item: Item) => ('post' in item ? item : null);

/** The lists of a profile: one that scrolls, whichever tab is chosen. */
export function ProfileList(props: Props) {
  const { tab, posts, reposts, moments, token, me, onOpenUser, onDeleted, short, visible } = props;
  const tracker = useTracker(token);
  const inSight = [visible, useInSight(), !useCoveredWithin()].every(Boolean);
  useEffect(() => tracker.setShown(inSight), [tracker, inSight]);
  const cells = useTrackedCells<Item>(tracker, rowOf);
  const [moment, setMoment] = useState<MomentPost | null>(null);
  const voices = tab === 'reposts' ? reposts : posts;
  const items = useMemo<Item[] | null>(
    () =>
      tab === 'moments'
        ? moments && momentRows(moments)
        : (voices?.map((post, index) => ({ id: post.id, post, index })) ?? null),
    [tab, moments, voices],
  );
  const listed = useRef<string[]>([]);
  useEffect(() => {
    const before = listed.current;
    listed.current = posts?.map(({ id }) => id) ?? [];
    // With a further page at its end it is still the same list.
    const isLonger = before.length > 0 && listed.current.length > before.length;
    const isSame = isLonger && before.every((id, at) => id === listed.current[at]);
    if (!isSame) tracker.reset(listed.current);
  }, [tracker, posts]);

  const opacity = useFadeIn(tab);
  const renderItem = useCallback(
    ({ item }: { item: Item }) => (
      <Animated.View style={{ opacity }}>
        {'post' in item ? (
          <VoicePost
            post={item.post}
            token={token}
            me={me}
            tracker={tracker}
            onOpenUser={onOpenUser}
            onDeleted={onDeleted}
          />
        ) : (
          <MomentRow row={item} onOpen={setMoment} />
        )}
      </Animated.View>
    ),
    [opacity, token, me, tracker, onOpenUser, onDeleted],
  );
  return (
    <>
      <PullRope
        data={short ? items?.slice(0, 1) : (items ?? [])}
        keyExtractor={keyOf}
        renderItem={renderItem}
        {...cells}
        onRefresh={props.onRefresh}
        onEndReached={short ? undefined : () => props.onMore(tab)}
        onEndReachedThreshold={1}
        onScroll={tracker.onScroll}
        scrollEventThrottle={100}
        onLayout={({ nativeEvent }) => tracker.setViewport(nativeEvent.layout.height)}
        showsVerticalScrollIndicator={false}
        ListHeaderComponent={props.header}
        ListEmptyComponent={
          <Animated.View style={{ opacity }}>
            <Empty loading={!items}>{props[tab] === UNREACHED ? MISSED : props.emptyTexts[tab]}</Empty>
          </Animated.View>
        }
        contentContainerStyle={{ paddingBottom: props.bottom }}
      />
      <MomentsFeedPage
        open={moment !== null}
        title="Moments"
        posts={moments ?? []}
        startId={moment?.id ?? null}
        token={token}
        me={me}
        onClose={() => setMoment(null)}
        onOpenUser={onOpenUser}
        onMore={() => props.onMore('moments')}
      />
    </>
  );
}

const keyOf = ({ id }: Item) => id;

function useTracker(token: string): FeedTracker {
  const [tracker] = useState(() => createFeedTracker(() => token, undefined, 'profile'));
  useEffect(() => () => tracker.dispose(), [tracker]);
  return tracker;
}
