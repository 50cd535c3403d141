import type { Known } from '#/contract/dm';
import * as check from '../check';
import type { Db } from '../db';
import type { Unchecked } from '../route';
import { lastMessages, type ChatView } from './messages';

/** By database: the last time that was given out, in ms. */
const given = new WeakMap<Db, number>();

/**
 * The time of a message, of reading one or of clearing a chat, in Unix seconds. No two are the same and each
 * is later than all before it, also when the clock was set back: what is unread, cleared or on the next page
 * is told by comparing them.
 */
export function chatTime(db: Db): number {
  const ms = Math.max(Date.now(), (given.get(db) ?? newestIn(db)) + 1);
  given.set(db, ms);
  return ms / 1000;
}

/**
 * Up to when a chat is to be emptied: to the newest message that the caller knew of, or up to now if nobody has written
 * since. Lists tell of no lines that the server wrote, and of nothing that was taken back, so these go, too.
 */
export function knownUntil(db: Db, view: ChatView, { until }: Unchecked<Known>): number {
  const known = check.optionalNumber(until, 'The newest message');
  if (known === null) return chatTime(db);
  const clearedBefore = Math.max(known, view.clearedBefore);
  return lastMessages(db, view.viewer, [{ ...view, clearedBefore }]).size > 0 ? known : chatTime(db);
}

function newestIn(db: Db): number {
  const newest = db.get<{ at: number | null }>(
    `SELECT max(at) AS at FROM (
       SELECT max(created_at) AS at FROM (SELECT created_at FROM messages ORDER BY rowid DESC LIMIT 1000)
       UNION ALL SELECT max(max(read_at, cleared_before)) FROM thread_sides
       UNION ALL SELECT max(max(read_at, cleared_before)) FROM group_members
     )`,
  );
  return Math.round((newest?.at ?? 0) * 1000);
}
