import type { RingsState } from '#/contract/rings';
import { RINGS } from '#/lib/rings';
import type { Core, Family } from '../core';
import { lookChanged } from '../posts/stats';
import { refuse } from '../refusal';

/** A friend counts from the first time that they follow somebody or publish one of these. */
const PUBLISHED = ['voice', 'moment'] as const;

export const rings: Family = {
  steps: [
    {
      name: 'rings: friends who began',
      sql: `
        -- They go on counting when they take that first step back.
        CREATE TABLE active_friends (
          account_id TEXT PRIMARY KEY REFERENCES accounts ON DELETE CASCADE
        ) WITHOUT ROWID;
      `,
    },
  ],
  routes(core) {
    const { route, db } = core;
    route('/rings', ({ me }) => ringsOf(core, me.id));

    route('/rings/equip', ({ me, body }) => {
      const ring = ringsOf(core, me.id).rings.find(({ id }) => id === body.ring);
      if (body.ring !== null && !ring?.unlocked) refuse(403, "You haven't unlocked this kivo yet");
      db.run('UPDATE accounts SET ring = ? WHERE id = ?', ring?.id ?? null, me.id);
      if ((ring?.id ?? null) !== me.ring) lookChanged(core, me.id);
      return ringsOf(core, me.id);
    });
  },
};

function ringsOf({ db, people, content }: Core, userId: string): RingsState {
  const account = people.byId(userId);
  const invited = db.all<{ id: string }>('SELECT id FROM accounts WHERE invited_by = ?', userId);
  const isActive = (id: string) =>
    people.followingCount(id) > 0 || PUBLISHED.some((kind) => (content.of(kind)?.countOf(id) ?? 0) > 0);
  const active = invited.filter(({ id }) => {
    if (db.get('SELECT 1 FROM active_friends WHERE account_id = ?', id)) return true;
    if (!isActive(id)) return false;
    db.insert('active_friends', { account_id: id });
    return true;
  }).length;
  const next = RINGS.find(({ need }) => need > active);
  return {
    rings: RINGS.map(({ id, name, need }) => ({ id, name, need, unlocked: active >= need })),
    equipped: account?.ring ?? null,
    code: account?.invite_code ?? '',
    active_invites: active,
    pending_invites: invited.length - active,
    next: next ? { need: next.need, name: next.name } : null,
  };
}
