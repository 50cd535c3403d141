import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { FlatList, StyleSheet, Text, View, type FlatListProps, type ViewToken } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { PlacedCell } from '#/components/feed/PlacedCell';
import { Empty } from '#/components/page/Empty';
import { BackButton } from '#/components/page/BackButton';
import { IconButton } from '#/components/IconButton';
import { Icon } from '#/components/icons/Icon';
import { AppModal } from '#/components/overlay/AppModal';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { Playlist } from '#/contract/playlists';
import { preloadUri } from '#/lib/voice/audio';
import { onNewLook } from '#/lib/newLooks';
import { whenNothingIsOpen } from '#/lib/posts/openOnPost';
import { useOnPostDeleted } from '#/lib/posts/postEvents';
import { useStore } from '#/lib/store';
import { showToast } from '#/lib/toastBus';
import { touchProps } from '#/lib/touchAnchor';
import { COMES_LATER, UNREACHED } from '#/lib/unreached';
import { mediaUrl } from '#/media';
import { PlaylistCard } from './PlaylistCard';
import { PlaylistCover } from './PlaylistCover';
import { PlaylistMenu, type PlaylistSheet } from './PlaylistMenu';
import { createPlaylistPage } from './playlistPage';
import type { PlaylistPost } from './posts';
import { usePlayThrough } from './usePlayThrough';
import type { VoicePostProps } from '../card/VoicePost';

interface Props extends Pick<VoicePostProps, 'me' | 'onOpenUser'> {
  playlist: Playlist;
  token: string;
  onClose: () => void;
  /** Its name, pin, cover or posts are different now. */
  onChanged?: () => void;
  onDeleted?: (playlistId: string) => void;
  /** Starts the first post as soon as the posts are there. */
  autoPlay?: boolean;
}

/** The page of one playlist, which plays its posts one after another. Every opening starts anew. */
export function PlaylistScreen({
  open,
  playlist,
  ...rest
}: Omit<Props, 'playlist'> & { open: boolean; playlist: Playlist | null }) {
  return open && playlist ? (
    <OpenPlaylist key={`${playlist.id} ${rest.token}`} playlist={playlist} {...rest} />
  ) : null;
}

function OpenPlaylist(props: Props) {
  const { playlist, token, me, onOpenUser, onClose, onChanged, onDeleted, autoPlay = false } = props;
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const [page] = useState(() => createPlaylistPage(token, playlist));
  const { name, posts, cover } = useStore(page.state);
  const [sheet, setSheet] = useState<PlaylistSheet>(null);
  const { list, show, notDrawn } = useListPlace();
  const ids = useMemo(() => posts && posts.map((post) => post.id), [posts]);
  const { through, running, replayed } = usePlayThrough(ids, { autoPlay, show });

  useEffect(() => {
    void page.load();
    return page.stop;
  }, [page]);
  useOnPostDeleted(page.dropPost);
  useEffect(() => onNewLook(page.takeLook), [page]);
  const changed = useEffectEvent(() => onChanged?.());
  // The opener's list changes also with what the server answers after the page has gone.
  useEffect(() => void page.changed.on(() => changed()), [page]);
  const left = useRef(false);
  useEffect(() => {
    left.current = false;
    return () => void (left.current = true);
  }, []);

  function close() {
    through.stop();
    onClose();
  }
  async function remove() {
    if (!(await page.remove())) return;
    onDeleted?.(playlist.id);
    showToast('Playlist deleted');
    if (!left.current) close();
  }

  const count = (posts === UNREACHED ? null : posts)?.length ?? playlist.count ?? 0;
  return (
    <>
      <AppModal visible animationType="slide" statusBarTranslucent onRequestClose={close}>
        <View {...touchProps} style={[styles.page, { backgroundColor: theme.bg, paddingTop: insets.top }]}>
          <View style={styles.header}>
            <BackButton onPress={close} />
            <Text accessibilityRole="header" numberOfLines={1} style={[styles.title, { color: theme.text }]}>
              {name || 'Playlist'}
            </Text>
            <IconButton label="Playlist menu" icon="dots-h" iconSize={22} onPress={() => setSheet('menu')} />
          </View>
          <View style={styles.summary}>
            <Touchable label="Cover photo" onPress={() => setSheet('cover')}>
              <PlaylistCover mediaId={cover} size={64} />
            </Touchable>
            <Text style={[styles.count, { color: theme.text2 }]}>
              {count} {count === 1 ? 'post' : 'posts'}
            </Text>
            <Touchable
              disabled={count === 0}
              onPress={through.toggle}
              style={[styles.play, { backgroundColor: theme.text }, count === 0 && styles.off]}
            >
              <Icon name={running ? 'pause' : 'play'} size={16} color={theme.bg} fill={theme.bg} />
              <Text style={[styles.playText, { color: theme.bg }]}>{running ? 'Playing' : 'Play'}</Text>
            </Touchable>
          </View>
          <FlatList
            ref={list}
            data={posts ?? []}
            keyExtractor={(post) => post.id}
            CellRendererComponent={PlacedCell}
            extraData={replayed}
            renderItem={({ item }) => (
              <PlaylistCard
                {...{ page, through, token, me, onOpenUser }}
                post={item}
                replayed={item.id === replayed}
              />
            )}
            onScrollToIndexFailed={notDrawn}
            onViewableItemsChanged={preloadSeen}
            viewabilityConfig={SEEN}
            showsVerticalScrollIndicator={false}
            initialNumToRender={4}
            contentContainerStyle={styles.list}
            ListEmptyComponent={
              <Empty loading={!posts}>
                {posts === UNREACHED ? COMES_LATER : 'Nothing here yet.\nUse "Add to playlist" on any post.'}
              </Empty>
            }
          />
        </View>
      </AppModal>
      <PlaylistMenu
        page={page}
        name={name || 'Playlist'}
        sheet={sheet}
        onSheet={setSheet}
        onDelete={() => void remove()}
      />
    </>
  );
}

type PlaceFailure = Parameters<NonNullable<FlatListProps<PlaylistPost>['onScrollToIndexFailed']>>[0];

/**
 * Scrolls to a post, once nothing is open on another. One that isn't drawn yet is approached by the average height until
 * the list has drawn it.
 */
function useListPlace() {
  const list = useRef<FlatList<PlaylistPost>>(null);
  const retry = useRef<ReturnType<typeof setTimeout>>(undefined);
  const tries = useRef(0);
  const wanted = useRef(0);
  useEffect(() => () => clearTimeout(retry.current), []);

  function scrollTo(index: number) {
    try {
      list.current?.scrollToIndex({ index, animated: true });
    } catch {
      // The list doesn't have the post yet, or not any more.
    }
  }
  async function show(index: number) {
    wanted.current = index;
    await whenNothingIsOpen();
    if (wanted.current !== index) return;
    clearTimeout(retry.current);
    tries.current = 0;
    scrollTo(index);
  }
  function notDrawn({ index, averageItemLength }: PlaceFailure) {
    tries.current += 1;
    if (tries.current > MAX_TRIES) return;
    list.current?.scrollToOffset({ offset: index * averageItemLength, animated: false });
    retry.current = setTimeout(() => scrollTo(index), DRAWN_MS);
  }
  return { list, show: (index: number) => void show(index), notDrawn };
}

const MAX_TRIES = 12;
const DRAWN_MS = 80;
const SEEN = { itemVisiblePercentThreshold: 30 };

/** Loads the voices in sight. The next one of a play-through is mostly among them, and starts without a wait. */
function preloadSeen({ viewableItems }: { viewableItems: ViewToken<PlaylistPost>[] }) {
  for (const { item } of viewableItems) if (item.mediaId) preloadUri(mediaUrl(item.mediaId));
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  header: { flexDirection: 'row', alignItems: 'center', height: 52, paddingHorizontal: 8 },
  title: { flex: 1, fontSize: 17, fontWeight: '700', textAlign: 'center' },
  summary: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingHorizontal: 16,
    paddingTop: 8,
    paddingBottom: 16,
  },
  count: { flex: 1, fontSize: 15 },
  play: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    height: 40,
    borderRadius: 20,
    paddingHorizontal: 18,
  },
  off: { opacity: 0.4 },
  playText: { fontSize: 15, fontWeight: '700' },
  list: { paddingBottom: 24 },
});
