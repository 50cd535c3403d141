import type { Core } from '../core';
import { PIECE } from '../leftovers';
import { inPieces } from '../timers';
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

const POSTED = ['voice', 'moment', 'comment_voice', 'comment_moment', 'comment_story'] as const;
/** Of which rows somebody may have any number, and what names one. Nobody is told that they go. */
const MANY = [
  ['messages', 'rowid', 'sender_id = :id'],
  ['post_watches', 'rowid', 'viewer_id = :id'],
  ['post_watches', 'rowid', 'author_id = :id'],
  ['notifications', 'rowid', 'account_id = :id'],
  ['notifications', 'rowid', 'actor_id = :id'],
  ['story_views', 'story_id, account_id', 'account_id = :id'],
  ['story_views', 'story_id, account_id', 'story_id IN (SELECT id FROM stories WHERE author_id = :id)'],
  ['message_likes', 'message_id, account_id', 'account_id = :id'],
  ['active_hours', 'account_id, hour', 'account_id = :id'],
] as const;
const TIES = [
  ['follows', 'follower_id, followed_id', 'followed_id = :id'],
  ['follows', 'follower_id, followed_id', 'follower_id = :id'],
] as const;

/**
 * What `deleteAccount` would take many seconds for goes before it, a piece at a time: it may be thousands of posts and
 * hundreds of thousands of listens.
 */
export async function emptyAccount({ db, content, presence }: Core, id: string): Promise<void> {
  for (const kind of POSTED.flatMap((each) => content.of(each) ?? [])) {
    await inPieces(() => {
      const [newest] = kind.ofAuthor(id, 1);
      if (newest) db.write(() => kind.remove(newest.id));
      return newest !== undefined;
    });
  }
  const empty = async (tables: typeof MANY | typeof TIES) => {
    for (const [table, key, which] of tables) {
      const sql = `DELETE FROM ${table} WHERE (${key}) IN (SELECT ${key} FROM ${table} WHERE ${which} LIMIT ${PIECE})`;
      await inPieces(() => db.run(sql, { id }) === PIECE);
    }
  };
  await empty(MANY);
  // Those who follow, or are followed, hear of it while that is still known.
  db.write(() => {
    presence.leaveAll(id);
    content.of('story')?.removeAllOf(id);
  });
  await empty(TIES);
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
