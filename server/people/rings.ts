import type { RingsState } from '#/contract/rings';
import { RING_BY_ID, RINGS } from '#/shared/rings';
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
    {
      name: 'rings: what was earned',
      sql: `
        -- The most active friends somebody has had: no ring is lost with a friend's account.
        CREATE TABLE earned_rings (
          account_id TEXT PRIMARY KEY REFERENCES accounts ON DELETE CASCADE,
          friends INTEGER NOT NULL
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

function ringsOf(core: Core, userId: string): RingsState {
  const account = core.people.byId(userId);
  const { joined, active, most } = countFriends(core, userId);
  const next = RINGS.find(({ need }) => need > most);
  return {
    rings: RINGS.map(({ id, name, need }) => ({ id, name, need, unlocked: most >= need })),
    equipped: account?.ring ?? null,
    code: account?.invite_code ?? '',
    active_invites: active,
    pending_invites: joined - active,
    next: next ? { need: next.need, name: next.name } : null,
  };
}

/**
 * Counts the friends who joined by somebody's code. `most`, the highest count so far, decides on rings and is kept:
 * call this before one of the friends is deleted, too.
 */
export function countFriends({ db, people, content }: Core, userId: string) {
  const joined = db.all<{ id: string }>('SELECT id FROM accounts WHERE invited_by = ?', userId);
  const isActive = (id: string) =>
    people.followingCount(id) > 0 || PUBLISHED.some((kind) => (content.of(kind)?.countOf(id) ?? 0) > 0);
  const active = joined.filter(({ id }) => {
    if (db.get('SELECT 1 FROM active_friends WHERE account_id = ?', id)) return true;
    if (!isActive(id)) return false;
    db.insert('active_friends', { account_id: id });
    return true;
  }).length;
  const sql = 'SELECT friends FROM earned_rings WHERE account_id = ?';
  const known = db.get<{ friends: number }>(sql, userId)?.friends ?? 0;
  const most = Math.max(active, known, RING_BY_ID.get(people.byId(userId)?.ring ?? '')?.need ?? 0);
  if (most > known) {
    db.run('REPLACE INTO earned_rings (account_id, friends) VALUES (?, ?)', userId, most);
  }
  return { joined: joined.length, active, most };
}
