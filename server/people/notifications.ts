import type { NotificationItem } from '#/contract/notifications';
import { notifyLabel } from '#/shared/notifyLabels';
import * as check from '../check';
import type { Family } from '../core';
import { KIVO } from './people';
import { unblocked } from './rights';

interface Row extends Pick<NotificationItem, 'id' | 'kind' | 'created_at'> {
  actor_id: string | null;
  target: NotificationItem['target'] | null;
  post_id: string | null;
  comment_id: string | null;
  text: string | null;
  comment_text: string | null;
  read: number;
}

const LIST_MOST = 100;
/** So many of each person's newest come before what others have beyond theirs. */
const SHARE = 20;
/** Notices whose actor is suspended or behind a block are neither listed nor counted. */
const SHOWN = `account_id = :me AND (actor_id IS NULL OR (
  EXISTS (SELECT 1 FROM accounts WHERE id = actor_id AND suspended_reason IS NULL)
  AND ${unblocked(':me', 'actor_id')}))`;

const WITHIN_SHARE = `(SELECT count(*) FROM (
  SELECT 1 FROM notifications AS newer
  WHERE newer.account_id = :me AND newer.actor_id = notifications.actor_id
    AND newer.created_at > notifications.created_at LIMIT ${SHARE})) < ${SHARE}`;

export const notifications: Family = {
  routes({ route, readRoute, db, emit, people }) {
    const newest = (me: string, which = 'true') =>
      db.all<Row>(
        `SELECT id, kind, target, post_id, comment_id, actor_id, text, comment_text, created_at, read
         FROM notifications WHERE ${SHOWN} AND ${which} ORDER BY created_at DESC, id LIMIT :most`,
        { me, most: LIST_MOST },
      );

    /** Somebody with hundreds of comments can't push what others did out of the list. */
    function listFor(me: string): Row[] {
      const all = newest(me);
      if (all.length < LIST_MOST) return all;
      const rows = new Map([...newest(me, WITHIN_SHARE), ...all].map((row) => [row.id, row]));
      return [...rows.values()]
        .slice(0, LIST_MOST)
        .sort((a, b) => b.created_at - a.created_at || (a.id < b.id ? -1 : 1));
    }

    readRoute('/notifications/list', ({ me }) => {
      const rows = listFor(me.id);
      return {
        notifications: rows.map(({ id, kind, created_at, ...row }) => ({
          id,
          kind,
          created_at,
          actor: row.actor_id === null ? KIVO : people.summary(row.actor_id),
          text: row.text ?? notifyLabel(kind) ?? '',
          read: row.read === 1,
          // Readers tell what a notice is about by the fields that are there.
          target: row.target ?? undefined,
          post_id: row.post_id ?? undefined,
          comment_id: row.comment_id ?? undefined,
          comment_text: row.comment_text ?? undefined,
        })),
      };
    });

    route('/notifications/unread_count', ({ me }) => {
      const row = db.get<{ count: number }>(
        `SELECT count(*) AS count FROM notifications WHERE ${SHOWN} AND read = 0`,
        { me: me.id },
      );
      return { count: row?.count ?? 0 };
    });

    route('/notifications/read', ({ me, page }) => {
      const read = db.run('UPDATE notifications SET read = 1 WHERE account_id = ? AND read = 0', me.id);
      if (read > 0) emit(me.id, { type: 'notify' }, page);
    });

    route('/notifications/delete', ({ me, page, body }) => {
      const id = check.id(body.id, 'The notification');
      const removed = db.run('DELETE FROM notifications WHERE id = ? AND account_id = ?', id, me.id);
      if (removed > 0) emit(me.id, { type: 'notify' }, page);
    });
  },
};
