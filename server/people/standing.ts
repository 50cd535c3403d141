import type { Core } from '../core';
import { PIECE } from '../leftovers';
import { countFriends } from './rings';

/** What happens to an account from outside: it is suspended, timed out, or gone for good. */
export function suspend({ db, emit, people, content }: Core, id: string, reason: string): void {
  const known = people.byId(id)?.suspended_reason ?? null;
  if (known === reason) return;
  db.run('UPDATE accounts SET suspended_reason = ? WHERE id = ?', reason, id);
  emit(id, { type: 'suspended', reason });
  if (known === null) for (const kind of content.all()) kind.hideAllOf?.(id, true);
}

export function unsuspend({ db, people, content }: Core, id: string): void {
  if (people.byId(id)?.suspended_reason == null) return;
  db.run('UPDATE accounts SET suspended_reason = NULL WHERE id = ?', id);
  db.run('UPDATE sessions SET walled_at = NULL WHERE account_id = ?', id);
  // An app that was asleep would read the old event now, and show the wall of a suspended account until it is closed.
  db.run("DELETE FROM events WHERE account_id = ? AND json_extract(body, '$.type') = 'suspended'", id);
  for (const kind of content.all()) kind.hideAllOf?.(id, false);
}

/** `until` in whole Unix seconds: the refusals of a time-out take digits only. null lifts it. */
export function timeOut({ db, emit }: Core, id: string, until: number | null, reason = ''): void {
  db.run('UPDATE accounts SET restricted_until = ?, restricted_reason = ? WHERE id = ?', until, reason, id);
  emit(id, until === null ? { type: 'restricted' } : { type: 'restricted', until, reason });
}

const POSTED = ['voice', 'moment', 'story', 'comment_voice', 'comment_moment', 'comment_story'] as const;
/** Of which rows somebody may have any number, and what names one. Nobody is told that they go. */
const MANY = [
  ['follows', 'follower_id, followed_id', 'followed_id = :id'],
  ['follows', 'follower_id, followed_id', 'follower_id = :id'],
  ['messages', 'rowid', 'sender_id = :id'],
  ['post_watches', 'rowid', 'viewer_id = :id'],
  ['post_watches', 'rowid', 'author_id = :id'],
  ['notifications', 'rowid', 'account_id = :id'],
  ['notifications', 'rowid', 'actor_id = :id'],
  ['story_views', 'story_id, account_id', 'account_id = :id'],
  ['message_likes', 'message_id, account_id', 'account_id = :id'],
  ['active_hours', 'account_id, hour', 'account_id = :id'],
] as const;
/** Most accounts hold little and are gone at once: in so many pieces and milliseconds. */
const AT_ONCE = { pieces: 20, ms: 50 };

/**
 * Deletes an account that may hold thousands of posts and hundreds of thousands of listens: from now on nobody finds it,
 * nor gets into it, and what it holds goes a piece at a time.
 */
export function endAccount(core: Core, id: string): void {
  const { db, people, content, presence, leftovers } = core;
  const host = people.byId(id)?.invited_by;
  // While the friend's first step is still known, and who sees them online and has their stories.
  if (host) countFriends(core, host);
  presence.leaveAll(id);
  content.of('story')?.hideAllOf?.(id, true);
  const start = performance.now();
  for (let piece = 0; piece < AT_ONCE.pieces && performance.now() < start + AT_ONCE.ms; piece += 1) {
    if (!removeSomeOf(core, id)) return;
  }
  // The name is free for whoever begins anew. Reports still tell it, and nobody can have taken one with a blank.
  db.run(
    `UPDATE accounts SET suspended_reason = 'Deleted', username = username || ' ' || id, password = '',
       email = NULL, phone = NULL
     WHERE id = ?`,
    id,
  );
  db.run('DELETE FROM sessions WHERE account_id = ?', id);
  for (const kind of ['voice', 'moment'] as const) content.of(kind)?.hideAllOf?.(id, true);
  leftovers.remove('account', id);
}

/** A piece of what the account holds, and the account itself with the last one. Answers whether there is more. */
export function removeSomeOf(core: Core, id: string): boolean {
  const { db, content } = core;
  const isMore = MANY.some(([table, key, which]) => {
    const sql = `DELETE FROM ${table} WHERE (${key}) IN (SELECT ${key} FROM ${table} WHERE ${which} LIMIT ${PIECE})`;
    return db.run(sql, { id }) === PIECE;
  });
  if (isMore) return true;
  for (const kind of POSTED.flatMap((each) => content.of(each) ?? [])) {
    const [newest] = kind.ofAuthor(id, 1);
    if (newest) kind.remove(newest.id);
    if (newest) return true;
  }
  deleteAccount(core, id);
  return false;
}

/** All that a person published and kept goes. Reports by them and about them stay, with their screenshots. */
export function deleteAccount(core: Core, id: string): void {
  const { db, people, content, media, presence } = core;
  const host = people.byId(id)?.invited_by;
  // Whoever invited this person keeps the rings that this has earned them.
  if (host) countFriends(core, host);
  presence.leaveAll(id);
  for (const kind of content.all()) kind.removeAllOf(id);
  const shots = db.all<{ id: string }>(
    'SELECT shots.value AS id FROM reports, json_each(reports.shots) AS shots WHERE reporter_id = ?',
    id,
  );
  media.removeAllOf(
    id,
    shots.map((shot) => shot.id),
  );
  db.run('DELETE FROM accounts WHERE id = ?', id);
}
