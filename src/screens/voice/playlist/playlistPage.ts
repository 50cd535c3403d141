import type { Playlist } from '#/contract/playlists';
import type { UserSummary } from '#/contract/user';
import { errorText } from '#/lib/errorText';
import { sendLastWish } from '#/lib/lastWish';
import type { PickedAsset } from '#/lib/pictures/pickImage';
import { withNewLooks } from '#/lib/posts/authors';
import { askPosts } from '#/lib/posts/marks';
import { createLoader } from '#/lib/serverBack';
import { createBus, createStore } from '#/lib/store';
import { showToast } from '#/lib/toastBus';
import { UNREACHED } from '#/lib/unreached';
import { uploadMedia } from '#/media';
import { written } from '#/shared/written';
import { social } from '#/social';
import { putBack, setPinned, toPlaylistPost, type PlaylistPost } from './posts';

export interface PlaylistPageState {
  /** null while they load, `UNREACHED` when that failed. */
  posts: readonly PlaylistPost[] | null;
  /** As last saved; the opener's record follows later. */
  name: string;
  cover: string | null;
  pinned: boolean;
  busy: boolean;
  /** Shown in the playlist's menu; "" for none. */
  error: string;
}

interface Pin {
  before: boolean;
  wanted: () => boolean | undefined;
  send: (on: boolean) => Promise<unknown>;
  show: (on: boolean) => void;
}

export type PlaylistPage = ReturnType<typeof createPlaylistPage>;

/** One playlist while its page is open. What the user asks for shows at once and is undone when the server refuses. */
export function createPlaylistPage(token: string, playlist: Playlist) {
  const state = createStore<PlaylistPageState>({
    posts: null,
    name: playlist.name,
    cover: playlist.cover_media_id,
    pinned: playlist.pinned,
    busy: false,
    error: '',
  });
  /** Something that the list of playlists shows is different now. */
  const changed = createBus();
  const change = (changes: Partial<PlaylistPageState>) => state.set((now) => ({ ...now, ...changes }));
  const changePosts = (rule: (posts: readonly PlaylistPost[]) => readonly PlaylistPost[]) =>
    state.set((now) => (now.posts ? { ...now, posts: rule(now.posts) } : now));
  /** Ids whose pin is on its way to the server. */
  const pinning = new Set<string>();
  const find = (id: string) => state.get().posts?.find((post) => post.id === id);

  function dropPost(id: string) {
    if (find(id)) changePosts((posts) => posts.filter((post) => post.id !== id));
  }

  /** Pins or unpins the playlist or one of its posts, by its id. */
  async function sendPin(id: string, { show, ...pin }: Pin): Promise<void> {
    if (pinning.has(id)) return;
    pinning.add(id);
    await sendLastWish({
      ...pin,
      refused(stands, error) {
        show(stands);
        showToast(errorText(error, stands ? 'Could not unpin it' : 'Could not pin it'));
      },
    });
    pinning.delete(id);
  }

  /** Counts the choices of a cover: the last one stays, however long an earlier photo takes to upload. */
  let covers = 0;
  async function setCover(cover: string | null) {
    await social.setPlaylistCover(token, playlist.id, cover);
    change({ cover });
    showToast(cover ? 'Cover updated' : 'Cover removed');
    changed.emit();
  }

  const loader = createLoader(
    () => askPosts(() => social.playlistPosts(token, playlist.id)),
    ({ posts }) => change({ posts: posts.map(toPlaylistPost) }),
    () => change({ posts: UNREACHED }),
  );

  return {
    id: playlist.id,
    state,
    changed,
    dropPost,
    takeLook: (person: UserSummary) => changePosts((posts) => withNewLooks(posts as PlaylistPost[], person)),
    load: loader.load,
    stop: loader.stop,
    async togglePostPin(id: string) {
      const post = find(id);
      if (!post) return;
      const on = !post.pinnedInPlaylist;
      changePosts((posts) => setPinned(posts, id, on));
      showToast(on ? 'Pinned to the top of this playlist' : 'Unpinned');
      await sendPin(id, {
        before: !on,
        wanted: () => find(id)?.pinnedInPlaylist,
        send: (now) => social.pinPlaylistItem(token, playlist.id, id, now),
        show: (now) => changePosts((posts) => setPinned(posts, id, now)),
      });
    },
    async removePost(id: string) {
      const post = find(id);
      if (!post) return;
      const at = state.get().posts?.indexOf(post) ?? 0;
      dropPost(id);
      showToast('Removed from this playlist');
      try {
        await social.removeFromPlaylist(token, playlist.id, id);
        changed.emit();
      } catch (error) {
        changePosts((posts) => putBack(posts, post, at));
        showToast(errorText(error, 'Could not remove it'));
      }
    },
    async togglePinned() {
      const pinned = !state.get().pinned;
      change({ pinned });
      showToast(pinned ? 'Pinned to the top' : 'Unpinned');
      await sendPin(playlist.id, {
        before: !pinned,
        wanted: () => state.get().pinned,
        async send(now) {
          await social.pinPlaylist(token, playlist.id, now);
          changed.emit();
        },
        show: (now) => change({ pinned: now }),
      });
    },
    /** Answers whether the playlist has the new name. */
    async rename(typed: string): Promise<boolean> {
      const name = written(typed);
      if (!name || state.get().busy) return false;
      change({ busy: true, error: '' });
      try {
        await social.renamePlaylist(token, playlist.id, name);
        change({ name });
        showToast('Renamed');
        changed.emit();
        return true;
      } catch (error) {
        change({ error: errorText(error, 'Could not rename') });
        return false;
      } finally {
        change({ busy: false });
      }
    },
    async pickCover(photo: PickedAsset) {
      const mine = ++covers;
      change({ busy: true, error: '' });
      try {
        const { media_id } = await uploadMedia(token, { type: 'image', mimeType: 'image/jpeg', ...photo });
        if (mine === covers) await setCover(media_id);
      } catch (error) {
        report(error, 'Could not change the cover');
      }
      change({ busy: false });
    },
    async removeCover() {
      covers += 1;
      change({ busy: true, error: '' });
      await setCover(null).catch((error: unknown) => report(error, 'Could not remove the cover'));
      change({ busy: false });
    },
    /** Answers whether the playlist is gone. */
    async remove(): Promise<boolean> {
      try {
        await social.deletePlaylist(token, playlist.id);
        return true;
      } catch (error) {
        report(error, 'Could not delete');
        return false;
      }
    },
    clearError: () => change({ error: '' }),
  };

  /** Told over the page, as no sheet is open that could show it. */
  function report(error: unknown, otherwise: string) {
    const text = errorText(error, otherwise);
    change({ error: text });
    showToast(text);
  }
}
