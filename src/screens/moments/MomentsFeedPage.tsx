import { useCallback, useEffect, useRef, useState, type ReactNode, type RefObject } from 'react';
import { FlatList, StyleSheet, Text, View, type LayoutChangeEvent } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { LiftHost } from '#/components/motion/LiftHost';
import { AppModal } from '#/components/overlay/AppModal';
import { BackButton } from '#/components/page/BackButton';
import { useTheme } from '#/components/theme';
import type { MomentPost } from '#/contract/moments';
import { onMomentCut, withCut } from '#/lib/moments/cuts';
import type { Person } from '#/lib/person';
import { useOnPostDeleted } from '#/lib/posts/postEvents';
import { KEEPS_PLACE } from '#/platform/keepsPlace';
import { placeInParent } from '#/platform/placeInParent';
import { MomentCard } from './card/MomentCard';
import { MomentSheets, type MomentSheet } from './card/MomentSheets';
import { eraseMoment } from './eraseMoment';
import { MomentViewer, type MomentViewerItem } from './viewer/MomentViewer';

interface Props {
  open: boolean;
  title?: string;
  posts: MomentPost[];
  startId: string | null;
  token: string;
  /** The signed-in person's username. */
  me: string;
  onClose: () => void;
  onOpenUser: (person: Person) => void;
  /** Loads the next Moments into `posts`. */
  onMore?: () => void;
}

/** Moments that another page holds, one below the other, opened at one of them. */
export function MomentsFeedPage({ open, ...props }: Props) {
  return (
    <AppModal visible={open} animationType="slide" statusBarTranslucent onRequestClose={props.onClose}>
      <Page {...props} />
    </AppModal>
  );
}

function Page(props: Omit<Props, 'open'>) {
  const { title = 'Moments', token, me, onClose, onOpenUser } = props;
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const { posts, remove } = useHeldPosts(props.posts);
  const [sheet, setSheet] = useState<MomentSheet | null>(null);
  const [viewed, setViewed] = useState<MomentViewerItem | null>(null);
  const list = useRef<FlatList<MomentPost>>(null);
  const start = useStart(list, props);
  useOnPostDeleted(remove);
  const isEmpty = posts.length === 0;
  useEffect(() => {
    if (isEmpty) onClose();
  }, [isEmpty, onClose]);

  const onSheet = useCallback(
    (post: MomentPost, kind: MomentSheet['kind'], anchor?: RefObject<View | null>) =>
      setSheet({ post, kind, anchor, erase: () => void eraseMoment(token, post.id) }),
    [token],
  );
  return (
    <View style={styles.page}>
      <LiftHost>
        <View style={[styles.header, { paddingTop: insets.top + 10 }]}>
          <BackButton onPress={onClose} size={36} iconSize={22} hitSlop={8} />
          <Text accessibilityRole="header" style={[styles.title, { color: theme.text }]}>
            {title}
          </Text>
        </View>
        <View style={styles.page} {...start.hands}>
          <FlatList
            ref={list}
            data={posts}
            keyExtractor={({ id }) => id}
            renderItem={({ item }) => (
              <MomentCard post={item} token={token} onSheet={onSheet} onView={setViewed} />
            )}
            {...start.cells}
            {...KEEPS_PLACE}
            onEndReached={props.onMore}
            onEndReachedThreshold={0.5}
            initialNumToRender={4}
            windowSize={7}
            showsVerticalScrollIndicator={false}
            contentContainerStyle={{ paddingBottom: insets.bottom + 24 }}
          />
        </View>
      </LiftHost>
      <MomentSheets
        sheet={sheet}
        onSheet={setSheet}
        place="list"
        token={token}
        me={me}
        onOpenUser={(person) => {
          onClose();
          onOpenUser(person);
        }}
      />
      <MomentViewer item={viewed} token={token} onClose={() => setViewed(null)} />
    </View>
  );
}

const SETTLES_MS = 1_500;

interface CellProps {
  item: MomentPost;
  onLayout?: (event: LayoutChangeEvent) => void;
  children?: ReactNode;
}

/**
 * Begins at one of the Moments. Those before it get their heights only when they are drawn: until somebody moves the
 * list, it is put back to where that Moment has come to stand.
 */
function useStart(list: RefObject<FlatList | null>, { posts, startId }: Pick<Props, 'posts' | 'startId'>) {
  const [start] = useState(() => {
    const index = posts.findIndex(({ id }) => id === startId);
    let held = index > 0;
    let cell: View | null = null;
    const scrollTo = (offset: number) => {
      if (held) list.current?.scrollToOffset({ offset, animated: false });
    };
    const place = () => {
      if (!held) return;
      if (cell) placeInParent(cell, scrollTo);
      else list.current?.scrollToIndex({ index, animated: false });
    };
    const letGo = () => {
      held = false;
    };
    function Cell({ item, ...rest }: CellProps) {
      const isStart = item.id === startId;
      const ref = useRef<View>(null);
      useEffect(() => {
        if (!isStart) return undefined;
        cell = ref.current;
        place();
        // Lets go without a touch, too: a screen reader moves the list by itself.
        setTimeout(letGo, SETTLES_MS);
        return () => {
          cell = null;
        };
      }, [isStart]);
      return <View ref={ref} {...rest} />;
    }
    return {
      hands: { onTouchStart: letGo, onWheel: letGo, onKeyDown: letGo },
      cells: {
        CellRendererComponent: Cell,
        onContentSizeChange: place,
        onScrollToIndexFailed: ({ averageItemLength }: { averageItemLength: number }) =>
          scrollTo(averageItemLength * index),
      },
    };
  });
  return start;
}

/** The posts that the opener gave at first and later, without those that were deleted here. */
function useHeldPosts(given: MomentPost[]) {
  const [held, setHeld] = useState({ posts: given, from: given, gone: new Set<string>() });
  if (given !== held.from) {
    const known = new Set([...held.gone, ...held.posts.map(({ id }) => id)]);
    const added = given.filter(({ id }) => !known.has(id));
    setHeld({ ...held, from: given, posts: added.length > 0 ? [...held.posts, ...added] : held.posts });
  }
  const remove = useCallback(
    (gone: string) =>
      setHeld((now) => ({
        ...now,
        posts: now.posts.filter(({ id }) => id !== gone),
        gone: new Set(now.gone).add(gone),
      })),
    [],
  );
  useEffect(
    () => onMomentCut((id, video) => setHeld((now) => ({ ...now, posts: withCut(now.posts, id, video) }))),
    [],
  );
  return { posts: held.posts, remove };
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  header: { flexDirection: 'row', alignItems: 'center', gap: 4, paddingBottom: 10, paddingHorizontal: 12 },
  title: { flex: 1, fontSize: 17, fontWeight: '700' },
});
