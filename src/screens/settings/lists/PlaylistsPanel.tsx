import { useRef, useState } from 'react';
import { FlatList, StyleSheet, Text, TextInput, View } from 'react-native';
import { IconButton } from '#/components/IconButton';
import { Icon } from '#/components/icons/Icon';
import { Confirm } from '#/components/overlay/Confirm';
import { Empty } from '#/components/page/Empty';
import { Panel } from '#/components/page/Panel';
import { Sheet } from '#/components/sheets/Sheet';
import { SheetGroup, SheetRow } from '#/components/sheets/SheetRow';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { Playlist } from '#/contract/playlists';
import { errorText } from '#/lib/errorText';
import type { Person } from '#/lib/person';
import { showToast } from '#/lib/toastBus';
import { COMES_LATER, UNREACHED } from '#/lib/unreached';
import { useAction } from '#/lib/useAction';
import { useWriting } from '#/lib/useWriting';
import { PlaylistCover } from '#/screens/voice/playlist/PlaylistCover';
import { PlaylistScreen } from '#/screens/voice/playlist/PlaylistScreen';
import { cutText } from '#/shared/cutText';
import { written } from '#/shared/written';
import { social } from '#/social';
import { inOrder } from './playlistOrder';
import { useList } from './useList';

interface Props {
  open: boolean;
  token: string;
  me: string;
  onOpenUser: (person: Person) => void;
  onBack: () => void;
}

const LONGEST_NAME = 30;

export function PlaylistsPanel({ open, token, me, onOpenUser, onBack }: Props) {
  const load = (session: string) => social.myPlaylists(session).then(({ playlists }) => playlists ?? []);
  const { list, setList, reload, outdate } = useList(open, token, load, { keep: true });
  const [shown, setShown] = useState<{ playlist: Playlist; autoPlay: boolean } | null>(null);
  const [menu, setMenu] = useState<Playlist | null>(null);
  const [toDelete, setToDelete] = useState<Playlist | null>(null);
  /** The change that is on its way: the next one goes out after it, so that the last press wins. */
  const sending = useRef<Promise<unknown>>(Promise.resolve());

  /** Shows `next` in the playlist's place at once, null when it goes. What is refused is taken back and told. */
  async function change(
    playlist: Playlist,
    next: Playlist | null,
    send: () => Promise<unknown>,
    failed: string,
  ): Promise<void> {
    const put = (row: Playlist | null) =>
      setList((held) => {
        const others = (held ?? []).filter(({ id }) => id !== playlist.id);
        return inOrder(row ? [...others, row] : others);
      });
    outdate();
    put(next);
    const sent = sending.current.then(send);
    const turn = sent.catch(() => {});
    sending.current = turn;
    try {
      await sent;
    } catch (error) {
      put(playlist);
      showToast(errorText(error, failed));
    }
    if (sending.current === turn) reload();
  }

  function pin(playlist: Playlist) {
    const pinned = !playlist.pinned;
    setMenu(null);
    showToast(pinned ? 'Pinned to the top' : 'Unpinned');
    void change(
      playlist,
      { ...playlist, pinned },
      () => social.pinPlaylist(token, playlist.id, pinned),
      pinned ? 'Could not pin it' : 'Could not unpin it',
    );
  }

  function remove(playlist: Playlist) {
    setToDelete(null);
    showToast('Playlist deleted');
    void change(
      playlist,
      null,
      () => social.deletePlaylist(token, playlist.id),
      'Could not delete the playlist',
    );
  }

  return (
    <>
      <Panel open={open} title="Playlists" onBack={onBack}>
        <NewPlaylist open={open} token={token} onCreated={reload} />
        <FlatList
          data={list ?? []}
          keyboardShouldPersistTaps="handled"
          keyExtractor={({ id }) => id}
          ListEmptyComponent={
            <Empty loading={!list}>
              {list === UNREACHED
                ? COMES_LATER
                : 'No playlists yet — name one above, or use "Add to playlist" on any post.'}
            </Empty>
          }
          renderItem={({ item }) => (
            <PlaylistRow
              playlist={item}
              onOpen={() => setShown({ playlist: item, autoPlay: false })}
              onMenu={() => setMenu(item)}
            />
          )}
        />
      </Panel>
      <PlaylistScreen
        open={open && shown !== null}
        playlist={shown?.playlist ?? null}
        autoPlay={shown?.autoPlay}
        token={token}
        me={me}
        onOpenUser={(person) => {
          setShown(null);
          onOpenUser(person);
        }}
        onClose={() => setShown(null)}
        onChanged={reload}
        onDeleted={reload}
      />
      <Sheet open={menu !== null} onClose={() => setMenu(null)} title={menu?.name}>
        <SheetGroup>
          <SheetRow
            icon="play"
            title="Play"
            onPress={() => {
              setMenu(null);
              if (menu) setShown({ playlist: menu, autoPlay: true });
            }}
          />
          <SheetRow
            icon="pin"
            filled={menu?.pinned}
            title={menu?.pinned ? 'Unpin' : 'Pin to the top'}
            onPress={() => menu && pin(menu)}
          />
        </SheetGroup>
        <SheetGroup>
          <SheetRow
            icon="trash"
            danger
            title="Delete playlist"
            onPress={() => {
              setMenu(null);
              setToDelete(menu);
            }}
          />
        </SheetGroup>
      </Sheet>
      <Confirm
        open={toDelete !== null}
        title="Delete this playlist?"
        message="The posts inside stay on the app — only the playlist itself goes away."
        confirmLabel="Delete"
        destructive
        onConfirm={() => toDelete && remove(toDelete)}
        onCancel={() => setToDelete(null)}
      />
    </>
  );
}

function NewPlaylist({ open, token, onCreated }: { open: boolean; token: string; onCreated: () => void }) {
  const theme = useTheme();
  const [text, setText, writing] = useWriting(open, `new playlist ${token}`, '');
  const { busy: creating, run } = useAction();
  const name = written(text);
  const create = () =>
    run(async () => {
      if (!name) return;
      try {
        await writing.send(
          name,
          (clientId) => social.createPlaylist(token, name, null, clientId),
          ({ id }) => social.renamePlaylist(token, id, name),
        );
        setText('');
        showToast(`Created "${name}"`);
        onCreated();
      } catch (error) {
        // The name stays in the field.
        showToast(errorText(error, 'Could not create that playlist'));
      }
    });
  return (
    <View style={[styles.field, { backgroundColor: theme.card }]}>
      <Icon name="plus" size={18} color={theme.text3} />
      <TextInput
        accessibilityLabel="New playlist name"
        placeholder="New playlist name"
        placeholderTextColor={theme.text3}
        value={text}
        onChangeText={(next) => setText(cutText(next, LONGEST_NAME))}
        onSubmitEditing={() => void create()}
        returnKeyType="done"
        style={[styles.input, { color: theme.text }]}
      />
      {name !== '' && (
        <Touchable label="Create" reach={10} disabled={creating} onPress={() => void create()}>
          <Text style={[styles.create, { color: theme.primary }]}>{creating ? '…' : 'Create'}</Text>
        </Touchable>
      )}
    </View>
  );
}

interface RowProps {
  playlist: Playlist;
  onOpen: () => void;
  onMenu: () => void;
}

function PlaylistRow({ playlist, onOpen, onMenu }: RowProps) {
  const theme = useTheme();
  const { name, cover_media_id: cover, pinned, count = 0 } = playlist;
  return (
    <View style={styles.row}>
      <Touchable label={name} onPress={onOpen} style={styles.open}>
        <PlaylistCover mediaId={cover} size={48} />
        <View style={styles.texts}>
          <View style={styles.nameLine}>
            {pinned && <Icon name="pin" size={13} color={theme.text2} fill={theme.text2} />}
            <Text numberOfLines={1} style={[styles.name, { color: theme.text }]}>
              {name}
            </Text>
          </View>
          <Text style={[styles.count, { color: theme.text2 }]}>
            {count} {count === 1 ? 'post' : 'posts'}
          </Text>
        </View>
      </Touchable>
      <IconButton
        icon="dots-h"
        label={`More about ${name}`}
        size={24}
        iconSize={20}
        reach={10}
        onPress={onMenu}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  field: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    height: 46,
    borderRadius: 23,
    marginHorizontal: 16,
    marginBottom: 8,
    paddingHorizontal: 14,
  },
  input: { flex: 1, minWidth: 0, fontSize: 15, paddingVertical: 0 },
  create: { fontSize: 14, fontWeight: '700' },
  row: { flexDirection: 'row', alignItems: 'center', paddingLeft: 16, paddingRight: 20 },
  open: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 64 },
  texts: { flex: 1 },
  nameLine: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  name: { fontSize: 15, fontWeight: '600', flexShrink: 1 },
  count: { fontSize: 13, marginTop: 2 },
});
