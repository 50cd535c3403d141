import { toPostView, type PostView } from '#/api/postView';
import type { VoicePostRecord } from '#/contract/voice';

export interface PlaylistPost extends PostView {
  pinnedInPlaylist: boolean;
}

export function toPlaylistPost(post: VoicePostRecord): PlaylistPost {
  return { ...toPostView(post), pinnedInPlaylist: post.pinned_in_playlist === true };
}

/** Pinned posts come first; otherwise everything keeps its order. */
export function setPinned(posts: readonly PlaylistPost[], id: string, pinnedInPlaylist: boolean) {
  return pinnedFirst(posts.map((post) => (post.id === id ? { ...post, pinnedInPlaylist } : post)));
}

/** A post that could not be taken out returns to its place. */
export function putBack(posts: readonly PlaylistPost[], post: PlaylistPost, at: number) {
  if (posts.some(({ id }) => id === post.id)) return posts;
  return pinnedFirst([...posts.slice(0, at), post, ...posts.slice(at)]);
}

function pinnedFirst(posts: readonly PlaylistPost[]): readonly PlaylistPost[] {
  return [
    ...posts.filter((post) => post.pinnedInPlaylist),
    ...posts.filter((post) => !post.pinnedInPlaylist),
  ];
}
