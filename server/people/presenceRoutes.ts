import type { UserSummary } from '#/contract/user';
import type { Family } from '../core';

export const presence: Family = {
  routes({ route, db, people, presence: online }) {
    route('/presence/ping', ({ me, page }) => online.ping(me.id, page));
    route('/presence/offline', ({ me, page }) => online.leave(me.id, page));

    // Followed people who have a note or show whether they are online: notes first, then those who are online.
    route('/presence', ({ me }) => {
      const rows = db.all<{ id: string; has_note: number }>(
        `SELECT followed_id AS id, EXISTS (SELECT 1 FROM notes WHERE author_id = followed_id) AS has_note
         FROM follows JOIN accounts ON accounts.id = followed_id
         WHERE follower_id = ? AND suspended_reason IS NULL ORDER BY follows.created_at DESC`,
        me.id,
      );
      const seen = online.shownTo(
        me.id,
        rows.map(({ id }) => id),
      );
      const shown = rows
        .filter(({ id, has_note }) => has_note === 1 || seen.has(id))
        .map(({ id, has_note }) => ({ id, has_note, online: seen.get(id) === true }))
        .sort((one, other) => other.has_note - one.has_note || Number(other.online) - Number(one.online));
      const faces = people.summariesById(shown.map(({ id }) => id));
      return { friends: shown.map(({ id, online }) => ({ ...(faces.get(id) as UserSummary), online })) };
    });
  },
};
