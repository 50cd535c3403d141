import type { OnlineFriend } from '#/contract/services';
import type { Family } from '../core';

export const presence: Family = {
  routes({ route, db, people, presence: online }) {
    route('/presence/ping', ({ me, page }) => online.ping(me.id, page));
    route('/presence/offline', ({ me, page }) => online.leave(me.id, page));

    // People with a note or with something to know about whether they are there.
    route('/presence', ({ me }) => {
      const rows = db.all<{ id: string; has_note: number }>(
        `SELECT followed_id AS id, EXISTS (SELECT 1 FROM notes WHERE author_id = followed_id) AS has_note
         FROM follows JOIN accounts ON accounts.id = followed_id
         WHERE follower_id = ? AND suspended_reason IS NULL ORDER BY follows.created_at DESC`,
        me.id,
      );
      const friends = rows.flatMap(({ id, has_note }): OnlineFriend[] => {
        if (has_note === 0 && !online.maySee(me.id, id)) return [];
        return [{ ...people.summary(id), online: online.seenBy(me.id, id).online }];
      });
      return { friends };
    });
  },
};
