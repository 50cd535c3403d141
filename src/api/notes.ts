import type { Body } from '#/contract';
import type { UserNote } from '#/contract/notes';
import type { Named } from '#/contract/user';
import { named } from './named';
import { post } from './request';

/** The short notes above the chat list. */
export const notes = {
  notesFeed: (token: string) => post('/notes/feed', { token }),
  noteSet: (
    token: string,
    {
      kind = 'text',
      text = '',
      media_id = null,
      duration_s = 0,
      bg = null,
      font = null,
      client_id,
      earlier,
    }: Partial<Body<'/notes/set'>>,
  ) => post('/notes/set', { token, kind, text, media_id, duration_s, bg, font, client_id, earlier }),
  /**
   * Only the note that is meant: there may be a newer one when the request arrives. `client_id` is that of the last
   * note from here, which may have replaced the one on show already.
   */
  noteClear: (token: string, note?: Pick<UserNote, 'id'> | null, client_id?: string) =>
    post('/notes/clear', { token, note_id: note?.id, client_id }),
  /** `note_id`: the one that was read. Its author may have another one when the request arrives. */
  noteLike: (token: string, whom: Named, on = true, note_id?: string) =>
    post('/notes/like', { token, ...named(whom), on, note_id }),
};
