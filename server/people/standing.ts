import type { Core } from '../core';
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
