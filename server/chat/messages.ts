import type {
  DmMessage,
  LikeUser,
  MessageKind,
  MessageLikes,
  MessageMeta,
  MessageQuote,
} from '#/contract/chat';
import type { MomentPost } from '#/contract/moments';
import type { UserSummary } from '#/contract/user';
import type { VoicePostRecord } from '#/contract/voice';
import { shorten } from '#/shared/cutText';
import { gifPreviewText } from '#/shared/gifToken';
import { QUOTE_LABELS } from '#/shared/quoteLabels';
import type { Core } from '../core';
import type { Db } from '../db';
import { momentRecords } from '../moments/view';
import { voicePostRecords } from '../posts/view';

/** A row of the table of messages. */
export interface MessageRow {
  id: string;
  chat_id: string;
  sender_id: string;
  kind: MessageKind;
  text: string;
  media_id: string | null;
  duration_s: number;
  shared_id: string | null;
  reply_to: string | null;
  meta: string | null;
  unsent: number;
  created_at: number;
  /** What the sender's phone calls it, over all its retries. */
  client_id: string | null;
}

export const HEART = '❤️';
const QUOTE_UNITS = 90;
/** Rows that the server wrote: nobody has to read them, and no list shows them. */
const BY_SERVER = new Set<MessageKind>(['theme', 'nickname', 'system']);
const BY_PEOPLE = `kind NOT IN ('${[...BY_SERVER].join("', '")}')`;
const NOT_HIDDEN = `NOT EXISTS (
  SELECT 1 FROM hidden_messages WHERE message_id = messages.id AND account_id = :viewer)`;

/** A call that took place isn't unread: the other one answered it. */
const TALKED = "kind = 'call' AND duration_s > 0";
/** Apps show "99+" for more. Who never looks into a busy group leaves a hundred thousand there. */
const UNREAD_MOST = 100;
/** How many messages of a chat :viewer hasn't read, after the time up to which they have; both are SQL. */
export const unreadIn = (chat: string, after: string) => `(SELECT count(*) FROM (
    SELECT 1 FROM messages WHERE chat_id = ${chat} AND created_at > ${after} AND sender_id <> :viewer AND unsent = 0
      AND ${BY_PEOPLE} AND NOT (${TALKED}) AND ${NOT_HIDDEN} LIMIT ${UNREAD_MOST}))`;

/** A chat as one person has it. */
export interface ChatView {
  chat: string;
  viewer: string;
  /** What came up to then was cleared away. */
  clearedBefore: number;
}

interface Page {
  most: number;
  before?: number | null;
  after?: number;
  /** With messages that were taken back: groups show their places. */
  withUnsent?: boolean;
}

/** The newest ones in the given time, oldest first. */
export function messagePage(
  db: Db,
  view: ChatView,
  { most, before, after = 0, withUnsent }: Page,
): MessageRow[] {
  const rows = db.all<MessageRow>(
    `SELECT * FROM messages
     WHERE chat_id = :chat AND created_at > :after AND created_at < :before
       AND (unsent = 0 OR :withUnsent) AND ${NOT_HIDDEN}
     ORDER BY created_at DESC LIMIT :most`,
    {
      chat: view.chat,
      viewer: view.viewer,
      after: Math.max(after, view.clearedBefore),
      before: before ?? Number.MAX_SAFE_INTEGER,
      withUnsent: withUnsent === true,
      most,
    },
  );
  return rows.reverse();
}

/** The newest few of each chat, oldest first, in one go. */
export function recentMessages(
  db: Db,
  viewer: string,
  views: ChatView[],
  most: number,
): Map<string, MessageRow[]> {
  const byChat = new Map<string, MessageRow[]>();
  for (const row of newestOfEach(db, viewer, views, most)) {
    const known = byChat.get(row.chat_id);
    if (known) known.push(row);
    else byChat.set(row.chat_id, [row]);
  }
  return byChat;
}

/** Of each chat the newest one that a person wrote and that still stands, in one go. */
export function lastMessages(db: Db, viewer: string, views: ChatView[]): Map<string, MessageRow> {
  return new Map(newestOfEach(db, viewer, views, 1, BY_PEOPLE).map((row) => [row.chat_id, row]));
}

function newestOfEach(
  db: Db,
  viewer: string,
  views: ChatView[],
  most: number,
  condition = 'TRUE',
): MessageRow[] {
  return db.all<MessageRow>(
    `SELECT messages.* FROM json_each(:chats) AS chats CROSS JOIN messages
     WHERE messages.rowid IN (
       SELECT newest.rowid FROM messages AS newest
       WHERE newest.chat_id = chats.value ->> 0 AND newest.created_at > chats.value ->> 1 AND newest.unsent = 0
         AND ${condition}
         AND NOT EXISTS (SELECT 1 FROM hidden_messages WHERE message_id = newest.id AND account_id = :viewer)
       ORDER BY newest.created_at DESC LIMIT :most)
     ORDER BY messages.created_at`,
    { viewer, most, chats: JSON.stringify(views.map(({ chat, clearedBefore }) => [chat, clearedBefore])) },
  );
}

export function unreadCount(db: Db, { chat, viewer, clearedBefore }: ChatView, readAt: number): number {
  const row = db.get<{ n: number }>(`SELECT ${unreadIn(':chat', ':after')} AS n`, {
    chat,
    viewer,
    after: Math.max(readAt, clearedBefore),
  });
  return row?.n ?? 0;
}

/** Whether the person ever wrote or called in the chat, also what was taken back since. */
export function hasCome(db: Db, chat: string, person: string): boolean {
  const sql = `SELECT 1 FROM messages WHERE chat_id = ? AND sender_id = ? AND ${BY_PEOPLE} LIMIT 1`;
  return db.get(sql, chat, person) !== undefined;
}

/** A call alone leaves the one message free that somebody may send before they are accepted. */
export function hasWritten(db: Db, chat: string, person: string): boolean {
  const sql = `SELECT 1 FROM messages WHERE chat_id = ? AND sender_id = ? AND kind <> 'call' AND ${BY_PEOPLE} LIMIT 1`;
  return db.get(sql, chat, person) !== undefined;
}

/** One line for a list of chats. */
export function previewOf({ kind, text }: Pick<MessageRow, 'kind' | 'text'>): string {
  return QUOTE_LABELS.get(kind) ?? text;
}

export function metaOf({ meta }: Pick<MessageRow, 'meta'>): MessageMeta | null {
  return meta === null ? null : (JSON.parse(meta) as MessageMeta);
}

/** The messages as the viewer gets them. In groups each says who wrote it. */
export function toMessages(core: Core, viewer: string, rows: MessageRow[], inGroup = false): DmMessage[] {
  if (rows.length === 0) return [];
  const { db, people } = core;
  const quoted = rowsById(
    db,
    rows.flatMap((row) => row.reply_to ?? []),
  );
  const likes = likeUsers(
    db,
    rows.map((row) => row.id),
  );
  const silent = inGroup || likes.size === 0 ? null : silentIn(db, rows);
  const senderIds = [...rows, ...quoted.values()].map((row) => row.sender_id);
  const senders = new Map(
    people.summaries([...new Set(senderIds)]).map((person) => [person.user_id, person]),
  );
  const shared = sharedPosts(core, viewer, rows);

  return rows.map((row) => {
    const { id, kind, created_at, duration_s, shared_id, client_id } = row;
    const sender = senders.get(row.sender_id);
    const isSigned = inGroup || kind === 'nickname' || kind === 'theme';
    const post = shared_id === null || kind !== 'post' ? undefined : shared.posts.get(shared_id);
    const moment = shared_id === null || kind !== 'moment' ? undefined : shared.moments.get(shared_id);
    return {
      id,
      from: row.sender_id === viewer ? 'me' : 'them',
      kind,
      text: row.text,
      created_at,
      media_id: row.media_id,
      duration_s,
      ...(shared_id !== null && (kind === 'story' ? { story_id: shared_id } : { post_id: shared_id })),
      ...(post && { post: summaryOf(post) }),
      ...(moment && { moment }),
      reply: row.reply_to === null ? null : quoteOf(row.reply_to, quoted.get(row.reply_to), viewer, senders),
      likes: countLikes(
        (likes.get(id) ?? []).filter(
          ({ user_id }) => user_id === viewer || !silent?.has(`${row.chat_id} ${user_id}`),
        ),
        viewer,
      ),
      unsent: row.unsent === 1,
      ...(isSigned && sender && { sender }),
      ...(client_id !== null && row.sender_id === viewer && { client_id }),
      pmeta: metaOf(row),
    };
  });
}

export function likesOf(db: Db, viewer: string, messageId: string): MessageLikes {
  return countLikes(likeUsers(db, [messageId]).get(messageId) ?? [], viewer);
}

/** "<chat> <user>" of everybody who hasn't accepted the chat: their reactions are kept from the sender. */
function silentIn(db: Db, rows: MessageRow[]): Set<string> {
  const sides = db.all<{ side: string }>(
    `SELECT thread_id || ' ' || user_id AS side FROM thread_sides
     WHERE thread_id IN (SELECT value FROM json_each(?)) AND accepted = 0 AND user_id <> peer_id
       AND NOT EXISTS (SELECT 1 FROM follows WHERE follower_id = user_id AND followed_id = peer_id)`,
    JSON.stringify([...new Set(rows.map((row) => row.chat_id))]),
  );
  return new Set(sides.map(({ side }) => side));
}

function quoteOf(
  id: string,
  row: MessageRow | undefined,
  viewer: string,
  senders: Map<string, UserSummary>,
): MessageQuote {
  const sender = row && senders.get(row.sender_id);
  const isMine = row?.sender_id === viewer;
  const about = {
    id,
    from: isMine ? 'me' : 'them',
    name: isMine ? 'You' : sender?.name || sender?.username || 'Them',
  } as const;
  // As a text, since the label of any other kind would stand in place of the sentence.
  if (!row || row.unsent === 1) return { ...about, kind: 'text', preview: 'Message unsent', gone: true };
  const words =
    row.kind === 'text' ? shorten(gifPreviewText(row.text), QUOTE_UNITS) : QUOTE_LABELS.get(row.kind);
  return { ...about, kind: row.kind, preview: words ?? 'Message' };
}

function summaryOf({ id, media_id, duration_s, caption, author }: VoicePostRecord): DmMessage['post'] {
  return { id, media_id, duration_s, caption, author };
}

function sharedPosts(core: Core, viewer: string, rows: MessageRow[]) {
  const idsOf = (kind: MessageKind) => rows.flatMap((row) => (row.kind === kind && row.shared_id) || []);
  const [posts, moments] = [idsOf('post'), idsOf('moment')];
  return {
    posts: byId<VoicePostRecord>(posts.length > 0 ? voicePostRecords(core, viewer, posts) : []),
    moments: byId<MomentPost>(moments.length > 0 ? momentRecords(core, viewer, moments) : []),
  };
}

function byId<T extends { id: string }>(items: T[]): Map<string, T> {
  return new Map(items.map((item) => [item.id, item]));
}

function rowsById(db: Db, ids: string[]): Map<string, MessageRow> {
  if (ids.length === 0) return new Map();
  const sql = 'SELECT * FROM messages WHERE id IN (SELECT value FROM json_each(?))';
  return byId(db.all<MessageRow>(sql, JSON.stringify(ids)));
}

function likeUsers(db: Db, ids: string[]): Map<string, LikeUser[]> {
  const rows = db.all<LikeUser & { message_id: string; emoji: string }>(
    `SELECT message_id, emoji, account_id AS user_id, username, name, avatar_kind, avatar_ref
     FROM message_likes JOIN accounts ON accounts.id = account_id
     WHERE message_id IN (SELECT value FROM json_each(?)) ORDER BY message_likes.created_at`,
    JSON.stringify(ids),
  );
  const likes = new Map<string, LikeUser[]>();
  for (const { message_id: message, emoji, ...user } of rows) {
    const entry = emoji === HEART ? user : { ...user, emoji };
    likes.set(message, [...(likes.get(message) ?? []), entry]);
  }
  return likes;
}

function countLikes(users: LikeUser[], viewer: string): MessageLikes {
  const counts = new Map<string, number>();
  for (const { emoji = HEART } of users) counts.set(emoji, (counts.get(emoji) ?? 0) + 1);
  const mine = users.find((user) => user.user_id === viewer);
  return {
    count: users.length,
    mine: mine !== undefined,
    users,
    emojis: [...counts].sort(([, one], [, other]) => other - one).map(([emoji]) => emoji),
    mine_emoji: mine ? (mine.emoji ?? HEART) : null,
  };
}
