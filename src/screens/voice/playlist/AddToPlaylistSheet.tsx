import { useEffect, useMemo, useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { Empty } from '#/components/page/Empty';
import { Icon } from '#/components/icons/Icon';
import { NewNameField } from '#/components/sheets/NewNameField';
import { Sheet } from '#/components/sheets/Sheet';
import { useTheme } from '#/components/theme';
import type { Playlist } from '#/contract/playlists';
import { errorText } from '#/lib/errorText';
import { createLoader } from '#/lib/serverBack';
import { showToast } from '#/lib/toastBus';
import { usePlace } from '#/lib/usePlace';
import { useWriting, type Writing } from '#/lib/useWriting';
import { social } from '#/social';
import { PlaylistCover } from './PlaylistCover';

interface Props {
  open: boolean;
  onClose: () => void;
  token: string;
  postId: string;
}

type Row = Pick<Playlist, 'id' | 'name' | 'cover_media_id'> & { count?: number };

const NAME_MOST = 30;

/** Puts a voice post into playlists, takes it out, and makes new ones with it. */
export function AddToPlaylistSheet({ onClose, ...opening }: Props) {
  // Held here: a closed sheet draws nothing, and the next opening begins with what this one ended with.
  const playlists = usePlaylists(opening);
  return (
    <Sheet open={opening.open} onClose={onClose} title="Add to playlist" tall>
      <Playlists {...playlists} about={`new playlist ${opening.token} ${opening.postId}`} />
    </Sheet>
  );
}

function Playlists({ about, ...playlists }: ReturnType<typeof usePlaylists> & { about: string }) {
  const { rows, within, busyId, creating, error, toggle } = playlists;
  const theme = useTheme();
  const [name, setName, writing] = useWriting(true, about, '');
  async function create() {
    if (await playlists.create(name.trim(), writing)) setName('');
  }
  return (
    <View style={styles.content}>
      <NewNameField
        placeholder="New playlist name"
        value={name}
        longest={NAME_MOST}
        onChange={setName}
        onCreate={() => void create()}
        creating={creating}
      />
      <ScrollView style={styles.list} keyboardShouldPersistTaps="handled">
        {!rows && error === '' && <Empty loading />}
        {rows?.length === 0 && <Empty>No playlists yet — type a name above to make your first.</Empty>}
        {rows?.map((row) => (
          <PlaylistRow
            key={row.id}
            row={row}
            ticked={within.has(row.id)}
            busy={busyId === row.id}
            onPress={() => void toggle(row)}
          />
        ))}
      </ScrollView>
      {error !== '' && <Text style={[styles.error, { color: theme.notify }]}>{error}</Text>}
    </View>
  );
}

interface RowProps {
  row: Row;
  ticked: boolean;
  busy: boolean;
  onPress: () => void;
}

function PlaylistRow({ row: { name, count = 0, cover_media_id }, ticked, busy, onPress }: RowProps) {
  const theme = useTheme();
  return (
    <Pressable
      accessibilityRole="checkbox"
      accessibilityLabel={name}
      aria-checked={ticked}
      disabled={busy}
      onPress={onPress}
      style={[styles.row, busy && styles.busy]}
    >
      <PlaylistCover mediaId={cover_media_id} size={44} />
      <View style={styles.texts}>
        <Text numberOfLines={1} style={[styles.name, { color: theme.text }]}>
          {name}
        </Text>
        <Text
          style={[styles.count, { color: theme.text2 }]}
        >{`${count} ${count === 1 ? 'post' : 'posts'}`}</Text>
      </View>
      <View
        style={[
          styles.tick,
          ticked ? { backgroundColor: theme.primary } : [styles.ring, { borderColor: theme.hairline }],
        ]}
      >
        {ticked && <Icon name="check" size={15} color="#ffffff" strokeWidth={2.6} />}
      </View>
    </Pressable>
  );
}

function usePlaylists({ open, token, postId }: Omit<Props, 'onClose'>) {
  /** null until they are loaded, also after a load that has failed. */
  const [rows, setRows] = useState<Row[] | null>(null);
  const [within, setWithin] = useState<ReadonlySet<string>>(new Set<string>());
  const [error, setError] = useState('');
  const [busyId, setBusyId] = useState<string | null>(null);
  const [creating, setCreating] = useState(false);
  const [shownFor, setShownFor] = useState('');
  const opening = open ? `${token} ${postId}` : '';
  if (opening !== shownFor) {
    setShownFor(opening);
    if (open) setError('');
  }
  const startHere = usePlace(opening);

  const loader = useMemo(
    () =>
      createLoader(
        () => Promise.all([social.myPlaylists(token), social.playlistsContaining(token, postId)]),
        ([{ playlists = [] }, { ids = [] }]) => {
          setRows(playlists);
          setError('');
          setWithin(new Set(ids));
        },
        (failure) => {
          setRows(null);
          setError(errorText(failure, 'Could not load your playlists'));
        },
      ),
    [token, postId],
  );
  useEffect(() => {
    if (!open) return;
    void loader.load();
    return loader.stop;
  }, [open, loader]);

  const changeCount = (id: string, change: (count: number | undefined) => number) =>
    setRows(
      (held) => held && held.map((row) => (row.id === id ? { ...row, count: change(row.count) } : row)),
    );

  async function toggle({ id, name: title }: Row) {
    if (busyId) return;
    const isStillHere = startHere();
    setBusyId(id);
    setError('');
    try {
      if (within.has(id)) {
        await social.removeFromPlaylist(token, id, postId);
        setWithin((held) => new Set([...held].filter((each) => each !== id)));
        changeCount(id, (count = 1) => Math.max(0, count - 1));
        showToast(`Removed from "${title}"`);
      } else {
        await social.addToPlaylist(token, id, postId);
        setWithin((held) => new Set([...held, id]));
        changeCount(id, (count = 0) => count + 1);
        showToast(`Added to "${title}"`);
      }
      loader.changed();
    } catch (failure) {
      (isStillHere() ? setError : showToast)(errorText(failure, 'Something went wrong'));
    }
    setBusyId(null);
  }

  /** Answers whether there is a new playlist. */
  async function create(name: string, { send }: Writing<string>): Promise<boolean> {
    if (!name || creating) return false;
    const isStillHere = startHere();
    setCreating(true);
    setError('');
    try {
      const { id, cover_media_id } = await send(
        name,
        (clientId) => social.createPlaylist(token, name, postId, clientId),
        (there) => social.renamePlaylist(token, there.id, name),
      );
      const made = { id, name, cover_media_id, count: 1 };
      setRows((held) => [made, ...(held ?? []).filter((row) => row.id !== id)]);
      setWithin((held) => new Set([...held, id]));
      loader.changed();
      showToast(`Created "${name}"`);
      return true;
    } catch (failure) {
      (isStillHere() ? setError : showToast)(errorText(failure, 'Could not create that playlist'));
      return false;
    } finally {
      setCreating(false);
    }
  }

  return { rows, within, busyId, creating, error, toggle, create };
}

const styles = StyleSheet.create({
  // Gives way to the keyboard: the list gets shorter, and what stands below it stays in view.
  content: { flexShrink: 1, paddingHorizontal: 4, paddingBottom: 18 },
  // High enough for a toast, which must not lie over the field above.
  list: { minHeight: 112, maxHeight: 340 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 8, paddingHorizontal: 10 },
  busy: { opacity: 0.5 },
  texts: { flex: 1 },
  name: { fontSize: 15, fontWeight: '600' },
  count: { fontSize: 13, marginTop: 1 },
  tick: { width: 24, height: 24, borderRadius: 12, alignItems: 'center', justifyContent: 'center' },
  ring: { borderWidth: 2 },
  error: { fontSize: 13, textAlign: 'center', marginTop: 10 },
});
