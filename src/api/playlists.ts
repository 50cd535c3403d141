import { post } from './request';

export const playlists = {
  myPlaylists: (token: string) => post('/playlists/list', { token }),
  playlistPosts: (token: string, playlist_id: string) => post('/playlists/posts', { token, playlist_id }),
  playlistsContaining: (token: string, post_id: string) => post('/playlists/containing', { token, post_id }),
  /** `post_id`: its first post. */
  createPlaylist: (token: string, name: string, post_id: string | null = null, client_id?: string) =>
    post('/playlists/create', { token, name, post_id, client_id }),
  addToPlaylist: (token: string, playlist_id: string, post_id: string) =>
    post('/playlists/add', { token, playlist_id, post_id }),
  removeFromPlaylist: (token: string, playlist_id: string, post_id: string) =>
    post('/playlists/remove', { token, playlist_id, post_id }),
  renamePlaylist: (token: string, playlist_id: string, name: string) =>
    post('/playlists/rename', { token, playlist_id, name }),
  /** null takes the cover off. */
  setPlaylistCover: (token: string, playlist_id: string, cover_media_id: string | null) =>
    post('/playlists/cover', { token, playlist_id, cover_media_id }),
  deletePlaylist: (token: string, playlist_id: string) => post('/playlists/delete', { token, playlist_id }),
  pinPlaylist: (token: string, playlist_id: string, on = true) =>
    post('/playlists/pin', { token, playlist_id, on }),
  pinPlaylistItem: (token: string, playlist_id: string, post_id: string, on = true) =>
    post('/playlists/pin-item', { token, playlist_id, post_id, on }),
};
