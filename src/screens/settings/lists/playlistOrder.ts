import type { Playlist } from '#/contract/playlists';

/** Pinned ones first, else the newest first. */
export function inOrder(playlists: Playlist[]): Playlist[] {
  return [...playlists].sort((a, b) => Number(b.pinned) - Number(a.pinned) || b.created_at - a.created_at);
}
