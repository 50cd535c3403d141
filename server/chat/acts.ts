import type { MessageKind, SentKind } from '#/contract/chat';
import { firstEmoji } from '#/shared/firstEmoji';
import * as check from '../check';
import type { Core } from '../core';
import type { Db } from '../db';
import { newId } from '../ids';
import { PIECE } from '../leftovers';
import { refuse } from '../refusal';
import { HEART, type ChatView, type MessageRow } from './messages';
import { chatTime } from './time';

/** How long a message's text may be. */
export const TEXT_LIMIT = { most: 2_000 };
const META_UNITS = 4_000;
/** Some are joined from many characters, such as families and flags. */
const EMOJI_UNITS = 40;
const GONE = "That message isn't there any more";

export type Draft = Pick<MessageRow, 'kind' | 'text'> &
  Partial<Pick<MessageRow, 'media_id' | 'duration_s' | 'shared_id' | 'reply_to' | 'meta' | 'client_id'>>;

type DraftFields = 'text' | 'media_id' | 'duration_s' | 'reply_to' | 'meta' | 'client_id';

/** What a person wants to send, without what it shares. */
export function readDraft(
  { db, media }: Core,
  view: ChatView,
  kind: SentKind,
  body: { [Field in DraftFields]?: unknown },
): Draft {
  const quoted = check.optionalId(body.reply_to, 'The message that you answer');
  const answered = quoted === null ? undefined : messageById(db, quoted);
  if (answered && answered.chat_id !== view.chat) refuse(404, GONE);
  // A quote shows its words: what the sender can't read any more, or never could, isn't theirs to quote. The message
  // goes out without it, as while it waited another of their phones may have cleared the chat, or the quoted one may have
  // gone with its author's account.
  const isReadable = answered !== undefined && answered.created_at > view.clearedBefore;
  const mediaKind = mediaKindOf(kind);
  return {
    kind,
    text:
      kind === 'text'
        ? check.text(body.text, 'The message', TEXT_LIMIT)
        : (check.optionalText(body.text, 'The message', TEXT_LIMIT) ?? ''),
    // It comes sealed, as a file that nobody here can look into.
    media_id: mediaKind && media.own(view.viewer, check.id(body.media_id, 'The file'), 'file', mediaKind).id,
    duration_s: check.optionalNumber(body.duration_s, 'The length', { least: 0 }) ?? 0,
    reply_to: isReadable ? quoted : null,
    client_id: check.optionalId(body.client_id, 'The id of the message'),
    meta: body.meta ? JSON.stringify(check.record(body.meta, 'The message', { most: META_UNITS })) : null,
  };
}

/** What kind of file a message brings; null for one without. */
export function mediaKindOf(kind: MessageKind): 'image' | 'video' | 'audio' | null {
  if (kind === 'voice') return 'audio';
  return kind === 'image' || kind === 'video' ? kind : null;
}

export function addMessage(db: Db, chat: string, sender: string, draft: Draft): MessageRow {
  const row: MessageRow = {
    id: newId(),
    chat_id: chat,
    sender_id: sender,
    unsent: 0,
    created_at: chatTime(db),
    media_id: null,
    duration_s: 0,
    shared_id: null,
    reply_to: null,
    meta: null,
    client_id: null,
    ...draft,
  };
  db.insert('messages', { ...row });
  return row;
}

/** The message that a retry asks for once more. */
export function sentBefore(db: Db, sender: string, clientId: unknown): MessageRow | undefined {
  if (typeof clientId !== 'string') return undefined;
  return db.get<MessageRow>('SELECT * FROM messages WHERE sender_id = ? AND client_id = ?', sender, clientId);
}

export function messageById(db: Db, id: string): MessageRow | undefined {
  return db.get<MessageRow>('SELECT * FROM messages WHERE id = ?', id);
}

export function messageIn(db: Db, chat: string, id: string): MessageRow {
  const row = messageById(db, id);
  return row?.chat_id === chat ? row : refuse(404, GONE);
}

/** Takes it back from everybody: its words and its file go, its place stays. */
export function unsend(core: Core, { id, chat_id, media_id }: MessageRow): void {
  const { db } = core;
  forgetNews(db, chat_id, id);
  db.run(
    `UPDATE messages SET unsent = 1, text = '', media_id = NULL, duration_s = 0, shared_id = NULL, meta = NULL
     WHERE id = ?`,
    id,
  );
  db.run('DELETE FROM message_likes WHERE message_id = ?', id);
  if (media_id !== null) removeUnused(core, [media_id]);
}

/** Removes a few messages of a chat that is no more, and answers whether there may be others. */
export function removeSomeMessages(core: Core, chat: string): boolean {
  const rows = core.db.all<{ id: string; media_id: string | null }>(
    `SELECT id, media_id FROM messages WHERE chat_id = ? LIMIT ${PIECE}`,
    chat,
  );
  const ids = JSON.stringify(rows.map(({ id }) => id));
  core.db.run('DELETE FROM messages WHERE id IN (SELECT value FROM json_each(?))', ids);
  removeUnused(core, [...new Set(rows.flatMap(({ media_id }) => media_id ?? []))]);
  return rows.length === PIECE;
}

/** Else apps that were away would still read the words in the event. Events of groups carry none. */
function forgetNews(db: Db, chat: string, message: string): void {
  db.run(
    `DELETE FROM events WHERE account_id IN (SELECT user_id FROM thread_sides WHERE thread_id = ?)
       AND json_extract(body, '$.message.id') = ?`,
    chat,
    message,
  );
}

/** Sealed files serve messages only; a plain upload may stand elsewhere too. */
function removeUnused({ db, media }: Core, ids: string[]): void {
  const unused = ids.filter(
    (id) =>
      media.byId(id)?.kind === 'file' && !db.get('SELECT 1 FROM messages WHERE media_id = ? LIMIT 1', id),
  );
  if (unused.length > 0) media.remove(unused);
}

export function unsendOwn(core: Core, me: string, row: MessageRow): void {
  if (row.sender_id !== me || isService(row.kind)) refuse(403, 'You can only unsend your own messages');
  if (row.unsent === 0) unsend(core, row);
}

/** Sets or takes back the one heart or emoji that a person has on a message. An empty emoji takes it back. */
export function react(db: Db, me: string, row: MessageRow, emoji: unknown): void {
  if (row.unsent === 1 || isService(row.kind)) refuse(409, GONE);
  const mark = check.optionalText(emoji, 'The reaction', { most: EMOJI_UNITS });
  // Words would be a way to write for those who may not.
  const one = mark === null ? null : (firstEmoji(mark) ?? refuse(400, 'A reaction is one emoji'));
  db.run('DELETE FROM message_likes WHERE message_id = ? AND account_id = ?', row.id, me);
  if (one === null) return;
  const entry = { message_id: row.id, account_id: me, emoji: one, created_at: chatTime(db) };
  db.insert('message_likes', entry);
}

export function like(db: Db, me: string, row: MessageRow, on: unknown): void {
  react(db, me, row, check.flag(on, 'The like') ? HEART : '');
}

/** Rows that only the server writes. */
export function isService(kind: MessageKind): boolean {
  return kind === 'theme' || kind === 'nickname' || kind === 'system';
}
