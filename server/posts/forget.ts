import { forgetComments } from '../comments/table';
import type { Core } from '../core';
import { PIECE } from '../leftovers';
import type { PostKind } from './stats';

/** What people did with posts, and what names a row of each table. */
const TABLES = Object.entries({
  post_marks: 'kind, post_id, mark, account_id',
  post_acts: 'rowid',
  post_watches: 'rowid',
  post_sums: 'kind, post_id, what, key',
});

/** Once a post of this kind is gone, `leftovers.remove` takes away whatever was said about it and done with it. */
export function forgetPosts(core: Core, kind: PostKind): void {
  const { db, people, leftovers } = core;
  const steps = [
    (id: string) => forgetComments(core, kind, id, PIECE),
    (id: string) =>
      people.dropNotices(
        `id IN (SELECT id FROM notifications
           WHERE post_id = ? AND target = ? AND kind <> 'removed' LIMIT ${PIECE})`,
        id,
        kind,
      ),
    ...TABLES.map(
      ([table, key]) =>
        (id: string) =>
          db.run(
            `DELETE FROM ${table} WHERE (${key}) IN (
               SELECT ${key} FROM ${table} WHERE post_id = ? AND kind = ? LIMIT ${PIECE})`,
            id,
            kind,
          ),
    ),
  ];
  // The first full piece ends it: what comes after that waits for the next time.
  leftovers.add(kind, (id) => steps.some((removeSome) => removeSome(id) === PIECE));
}
