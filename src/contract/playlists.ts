import type { Nothing, Retried } from './index';
import type { VoicePostRecord } from './voice';

export interface Playlist {
  id: string;
  name: string;
  cover_media_id: string | null;
  count: number;
  pinned: boolean;
  created_at: number;
}

export interface PlaylistCalls {
  '/playlists/list': { body: object; reply: { playlists: Playlist[] } };
  '/playlists/posts': { body: { playlist_id: string }; reply: { posts: VoicePostRecord[] } };
  /** Ids of the caller's playlists that hold the post. */
  '/playlists/containing': { body: { post_id: string }; reply: { ids: string[] } };
  '/playlists/create': {
    /** A known `client_id` is answered with its playlist, whatever that is called by now. */
    body: Retried & { name: string; post_id: string | null };
    reply: Pick<Playlist, 'id' | 'name' | 'cover_media_id'>;
  };
  '/playlists/add': { body: { playlist_id: string; post_id: string }; reply: Nothing };
  '/playlists/remove': { body: { playlist_id: string; post_id: string }; reply: Nothing };
  '/playlists/rename': { body: { playlist_id: string; name: string }; reply: Nothing };
  '/playlists/cover': { body: { playlist_id: string; cover_media_id: string | null }; reply: Nothing };
  '/playlists/delete': { body: { playlist_id: string }; reply: Nothing };
  '/playlists/pin': { body: { playlist_id: string; on: boolean }; reply: Nothing };
  '/playlists/pin-item': { body: { playlist_id: string; post_id: string; on: boolean }; reply: Nothing };
}
