import type { Core } from '../core';
import { now } from '../ids';
import { lookChanged } from '../posts/stats';
import { refuse } from '../refusal';
import { newUsername } from './account';

const CHANGES = 3;
const WITHIN_SECONDS = 5 * 24 * 3600;

export function usernameChange(core: Core): void {
  const { route, db } = core;
  route('/auth/username/change/status', ({ me }) => status(me.id));

  route('/auth/username/change', ({ me, body: { username: wanted } }) => {
    if (wanted === me.username) return { username: wanted };
    const username = newUsername(db, wanted);
    if (status(me.id).remaining === 0) refuse(409, 'No changes left right now');
    db.run('UPDATE accounts SET username = ? WHERE id = ?', username, me.id);
    db.insert('username_changes', { account_id: me.id, changed_at: now() });
    lookChanged(core, me.id);
    return { username };
  });

  function status(accountId: string): { remaining: number; next_available_at: number | null } {
    const recent = db.all<{ changed_at: number }>(
      'SELECT changed_at FROM username_changes WHERE account_id = ? AND changed_at > ? ORDER BY changed_at',
      accountId,
      now() - WITHIN_SECONDS,
    );
    const remaining = Math.max(0, CHANGES - recent.length);
    const first = recent[0]?.changed_at ?? 0;
    return { remaining, next_available_at: remaining === 0 ? first + WITHIN_SECONDS : null };
  }
}
