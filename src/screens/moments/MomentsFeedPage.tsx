import { useCallback, useEffect, useRef, useState } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AppModal } from '#/components/overlay/AppModal';
import { BackButton } from '#/components/page/BackButton';
import { useTheme } from '#/components/theme';
import type { MomentPost } from '#/contract/moments';
import { onMomentCut, withCut } from '#/lib/moments/cuts';
import type { Person } from '#/lib/person';
import { useOnPostDeleted } from '#/lib/posts/postEvents';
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

const SECOND_TRY_MS = 80;

function Page(props: Omit<Props, 'open'>) {
  const { title = 'Moments', startId, token, me, onClose, onOpenUser } = props;
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const { posts, remove } = useHeldPosts(props.posts);
  const [start] = useState(() =>
    Math.max(
      0,
      props.posts.findIndex(({ id }) => id === startId),
    ),
  );
  const [sheet, setSheet] = useState<MomentSheet | null>(null);
  const [viewed, setViewed] = useState<MomentViewerItem | null>(null);
  const list = useRef<FlatList<MomentPost>>(null);
  const goToStart = () => list.current?.scrollToIndex({ index: start, animated: false });
  useEffect(() => {
    if (start > 0) goToStart();
    // eslint-disable-next-line react-hooks/exhaustive-deps -- once, where the page opens
  }, []);
  useOnPostDeleted(remove);
  const isEmpty = posts.length === 0;
  useEffect(() => {
    if (isEmpty) onClose();
  }, [isEmpty, onClose]);

  const onSheet = useCallback(
    (post: MomentPost, kind: MomentSheet['kind']) =>
      setSheet({ post, kind, erase: () => void eraseMoment(token, post.id) }),
    [token],
  );
  return (
    <View style={[styles.page, { paddingTop: insets.top + 10 }]}>
      <View style={styles.header}>
        <BackButton onPress={onClose} size={36} iconSize={22} hitSlop={8} />
        <Text accessibilityRole="header" style={[styles.title, { color: theme.text }]}>
          {title}
        </Text>
      </View>
      <FlatList
        ref={list}
        data={posts}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => (
          <MomentCard post={item} token={token} onSheet={onSheet} onView={setViewed} />
        )}
        onScrollToIndexFailed={({ index, averageItemLength }) => {
          // The cards before it have no height yet: near it first, and there once they have.
          list.current?.scrollToOffset({ offset: averageItemLength * index, animated: false });
          setTimeout(goToStart, SECOND_TRY_MS);
        }}
        onEndReached={props.onMore}
        onEndReachedThreshold={0.5}
        initialNumToRender={4}
        windowSize={7}
        showsVerticalScrollIndicator={false}
        contentContainerStyle={{ paddingBottom: insets.bottom + 24 }}
      />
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

/** The opener's posts and those that it adds. What was deleted here doesn't come back with them. */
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
