/*
 * Lists the signed-in person's playlists and opens one of them in PlaylistScreen. The session
 * gates the list, and its token loads the playlists. A single piece of state holds both which
 * playlist is open and whether it starts playing. The screen reports changes and deletions back,
 * and either report runs the same load again.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { Playlist } from '#/contract/playlists';
import { showToast } from '#/lib/toastBus';
import { PlaylistScreen } from '#/screens/voice/playlist/PlaylistScreen';
import type { Session } from '#/sessionStore';
import { social } from '#/social';
import { Press } from '../Opens';
import type { GalleryPage } from '../types';
import { useSession } from '../useSession';

function MyPlaylists() {
  const session = useSession();
  return session ? <List session={session} /> : <Text style={styles.note}>Sign in first.</Text>;
}

function List({ session: { token, user } }: { session: Session }) {
  const [playlists, setPlaylists] = useState<Playlist[]>([]);
  const [open, setOpen] = useState<{ playlist: Playlist; autoPlay: boolean } | null>(null);
  // The void makes this return undefined, so it can serve as an effect as it stands; React would
  // take a returned promise for a cleanup. A failed load shows a toast and leaves the earlier list
  // in place.
  const load = () =>
    void social.myPlaylists(token).then(
      (reply) => setPlaylists(reply.playlists),
      (error: Error) => showToast(error.message),
    );
  useEffect(load, [token]);
  return (
    <View>
      {playlists.map((playlist) => (
        <View key={playlist.id}>
          <Press label={playlist.name} onPress={() => setOpen({ playlist, autoPlay: false })} />
          <Press label={`Play ${playlist.name}`} onPress={() => setOpen({ playlist, autoPlay: true })} />
        </View>
      ))}
      <PlaylistScreen
        open={open !== null}
        playlist={open?.playlist ?? null}
        autoPlay={open?.autoPlay}
        token={token}
        me={user.username}
        onOpenUser={({ username }) => showToast(username)}
        onClose={() => setOpen(null)}
        onChanged={load}
        onDeleted={load}
      />
    </View>
  );
}

export const page: GalleryPage = {
  title: 'playlists',
  items: [{ name: 'playlists', draw: MyPlaylists }],
};

const styles = StyleSheet.create({ note: { color: '#888888' } });
