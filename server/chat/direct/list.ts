import type { DmChatRow, DmMessage, LastMessage } from '#/contract/chat';
import type { Core } from '../../core';
import {
  lastMessage,
  metaOf,
  newestTime,
  previewOf,
  toMessages,
  unreadCount,
  type MessageRow,
} from '../messages';
import { viewOf, type Side, type Threads } from './threads';

interface Listed {
  side: Side;
  last: MessageRow | undefined;
  recent: MessageRow[];
}

/** They go to the phone's cache, so that an opened chat shows them at once. */
const RECENT = 5;

/** What a person has accepted or begun, newest first, and what strangers ask. */
export function listThreads(core: Core, threads: Threads, me: string) {
  const { db } = core;
  const sides = db.all<Side>('SELECT * FROM thread_sides WHERE user_id = ? AND hidden = 0', me);
  const listed = sides.flatMap((side): Listed[] => {
    const last = lastMessage(db, viewOf(side));
    // An opened chat without a word isn't listed; one that was cleared keeps its place.
    if (!last && side.cleared_before === 0) return [];
    return [{ side, last, recent: threads.messages(side, RECENT) }];
  });
  const rows = listed.flatMap(({ recent }) => recent);
  const messages = new Map(toMessages(core, me, rows).map((message) => [message.id, message]));

  const chats: DmChatRow[] = [];
  const requests: DmChatRow[] = [];
  for (const entry of listed) {
    const row = toRow(core, threads, entry, messages);
    if (threads.hasAccepted(entry.side)) chats.push(row);
    else if (entry.last?.sender_id === entry.side.peer_id) requests.push(row);
  }
  const newestFirst = (one: DmChatRow, other: DmChatRow) => other.last_at - one.last_at;
  chats.sort((one, other) => Number(other.pinned) - Number(one.pinned) || newestFirst(one, other));
  return { chats, requests: requests.sort(newestFirst) };
}

function toRow(
  { db }: Core,
  threads: Threads,
  { side, last, recent }: Listed,
  messages: Map<string, DmMessage>,
): DmChatRow {
  const { last_seen: _, ...user } = threads.peer(side.user_id, side.peer_id, side.nickname);
  return {
    thread_id: side.thread_id,
    user,
    last: last ? toLast(last, side.user_id) : null,
    last_at: last?.created_at ?? newestTime(db, side.thread_id),
    unread: unreadCount(db, viewOf(side), side.read_at),
    muted_msgs: side.muted_msgs === 1,
    muted_calls: side.muted_calls === 1,
    pinned: side.pinned === 1,
    hidden: false,
    block: threads.blockOf(side.user_id, side.peer_id),
    recent: recent.flatMap(({ id }) => messages.get(id) ?? []),
  };
}

function toLast(row: MessageRow, me: string): LastMessage {
  return {
    kind: row.kind,
    text: previewOf(row),
    from: row.sender_id === me ? 'me' : 'them',
    auto: metaOf(row)?.auto === true,
    created_at: row.created_at,
  };
}
