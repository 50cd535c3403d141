import * as check from '../check';
import type { Core } from '../core';
import { sessionUser } from './account';

export function signedInSessions({ route, db, events, presence }: Core): void {
  route('/auth/session', ({ me }) => ({ user: sessionUser(me) }));

  route('/auth/sessions', ({ me, session }) => {
    const rows = db.all<{ id: string; created_at: number }>(
      'SELECT id, created_at FROM sessions WHERE account_id = ? ORDER BY id = ? DESC, created_at DESC',
      me.id,
      session,
    );
    return { sessions: rows.map((row) => ({ ...row, current: row.id === session })) };
  });

  route('/auth/logout', ({ me, session }) => end(me.id, session));
  route('/auth/sessions/revoke', ({ me, body }) => end(me.id, check.id(body.session_id, 'That session')));

  /** The phone with that session is signed out at once; a session that has ended already is no fault. */
  function end(accountId: string, session: string): void {
    db.run('DELETE FROM sessions WHERE id = ? AND account_id = ?', session, accountId);
    presence.leave(accountId, session);
    events.release(accountId);
  }
}
