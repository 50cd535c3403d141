import type { ChatPeer, DmChatRow, DmMessage, LastMessage } from '#/contract/chat';
import type { UserSummary } from '#/contract/user';
import type { Core } from '../../core';
import {
  lastMessages,
  metaOf,
  previewOf,
  recentMessages,
  toMessages,
  unreadIn,
  type MessageRow,
} from '../messages';
import { blockFrom, viewOf, type Side } from './threads';

/** A chat with all that its row says of the peer, so that a long list takes few questions. */
interface Listed extends Side {
  unread: number;
  follows: number;
  blocks: number;
  is_blocked: number;
  is_suspended: number;
  /** The time of the newest message, also when it was cleared or taken back since; null in an empty chat. */
  newest_at: number | null;
}

/**
 * So many newest messages of so many chats come with the list: the phone caches them, and shows them as a chat opens.
 */
const RECENT = 5;
const RECENT_CHATS = 45;
/** Thousands of strangers write to somebody well known. Older requests follow once newer ones are answered. */
const REQUESTS_MOST = 200;
const SIDES = `WITH threads AS MATERIALIZED (
    SELECT sides.*, EXISTS (SELECT 1 FROM follows WHERE follower_id = :viewer AND followed_id = peer_id) AS follows,
      (SELECT max(created_at) FROM messages WHERE chat_id = thread_id) AS newest_at
    FROM thread_sides AS sides WHERE user_id = :viewer AND hidden = 0
  ), sides AS (
    SELECT * FROM threads WHERE accepted = 1 OR follows = 1 OR peer_id = :viewer
    UNION ALL SELECT * FROM (
      SELECT * FROM threads WHERE accepted = 0 AND follows = 0 AND peer_id <> :viewer
        AND EXISTS (SELECT 1 FROM messages WHERE chat_id = thread_id AND unsent = 0)
      ORDER BY newest_at DESC LIMIT ${REQUESTS_MOST})
  )
  SELECT sides.*,
    ${unreadIn('sides.thread_id', 'max(sides.read_at, sides.cleared_before)')} AS unread,
    EXISTS (SELECT 1 FROM blocks WHERE blocker_id = :viewer AND blocked_id = peer_id) AS blocks,
    EXISTS (SELECT 1 FROM blocks WHERE blocker_id = peer_id AND blocked_id = :viewer) AS is_blocked,
    (SELECT suspended_reason IS NOT NULL FROM accounts WHERE id = peer_id) AS is_suspended
  FROM sides`;

/** What a person has accepted or begun, newest first, and what strangers ask. */
export function listThreads(core: Core, me: string) {
  const { db, people, presence } = core;
  const sides = db.all<Listed>(SIDES, { viewer: me });
  const lasts = lastMessages(db, me, sides.map(viewOf));
  const newest = [...sides].sort((one, other) => (other.newest_at ?? 0) - (one.newest_at ?? 0));
  const recent = recentMessages(db, me, newest.slice(0, RECENT_CHATS).map(viewOf), RECENT);
  const messages = new Map(toMessages(core, me, [...recent.values()].flat()).map((each) => [each.id, each]));
  const peers = sides.map((side) => side.peer_id);
  const faces = people.summariesById(peers);
  const online = presence.onlineFor(me, peers);

  const chats: DmChatRow[] = [];
  const requests: DmChatRow[] = [];
  for (const side of sides) {
    const last = lasts.get(side.thread_id);
    // An opened chat without a word isn't listed; one that was cleared keeps its place.
    if (!last && side.cleared_before === 0) continue;
    const peer: ChatPeer = {
      ...(faces.get(side.peer_id) as UserSummary),
      nickname: side.nickname || null,
      online: online.has(side.peer_id),
    };
    const shown = recent.get(side.thread_id)?.flatMap(({ id }) => messages.get(id) ?? []);
    const row = toRow(side, peer, last, shown ?? []);
    if (side.accepted === 1 || side.peer_id === me || side.follows === 1) chats.push(row);
    else if (last?.sender_id === side.peer_id) requests.push(row);
  }
  const newestFirst = (one: DmChatRow, other: DmChatRow) => other.last_at - one.last_at;
  chats.sort((one, other) => Number(other.pinned) - Number(one.pinned) || newestFirst(one, other));
  return { chats, requests: requests.sort(newestFirst) };
}

function toRow(side: Listed, user: ChatPeer, last: MessageRow | undefined, recent: DmMessage[]): DmChatRow {
  return {
    thread_id: side.thread_id,
    user,
    last: last ? toLast(last, side.user_id) : null,
    last_at: last?.created_at ?? side.newest_at ?? 0,
    unread: side.unread,
    muted_msgs: side.muted_msgs === 1,
    muted_calls: side.muted_calls === 1,
    pinned: side.pinned === 1,
    hidden: false,
    block: blockFrom(side.blocks === 1, side.is_blocked === 1 || side.is_suspended === 1),
    recent,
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
