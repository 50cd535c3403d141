import { normalizeTag } from '#/shared/captionTags';
import * as check from '../check';
import type { Core } from '../core';
import { pageOf, pageSize, readPlace, rowsFor, type PageRow } from '../paging';
import { refuse } from '../refusal';
import { fittingMoments } from './length';
import { momentRecords, VISIBLE_MOMENTS } from './view';

const SAVED_PAGE = 30;
const TAG_PAGE = 12;
/** With more Moments, those that a viewer may not see are counted, too. */
const COMMON_TAG = 1000;

export function serveLists(core: Core): void {
  const { readRoute, db, people } = core;

  readRoute('/visual/user', ({ me, body }) => {
    const author = people.reach(me.id, body).id;
    const size = pageSize(body.limit);
    const rows = db.all<PageRow>(
      `SELECT moments.id, moments.created_at AS time FROM ${VISIBLE_MOMENTS}
       WHERE moments.author_id = :author AND moments.created_at < :before
       ORDER BY moments.created_at DESC LIMIT ${rowsFor(size)}`,
      { me: me.id, author, before: readPlace(body.before) },
    );
    return answer(me.id, rows, size);
  });

  readRoute('/visual/saved', ({ me, body }) => {
    const rows = db.all<PageRow>(
      `SELECT moments.id, marks.created_at AS time FROM post_marks AS marks CROSS JOIN ${VISIBLE_MOMENTS}
       WHERE marks.account_id = :me AND marks.kind = 'moment' AND marks.mark = 'save'
         AND moments.id = marks.post_id AND marks.created_at < :before
       ORDER BY marks.created_at DESC LIMIT ${rowsFor(SAVED_PAGE)}`,
      { me: me.id, before: readPlace(body.before) },
    );
    return answer(me.id, rows, SAVED_PAGE);
  });

  readRoute('/visual/tag', ({ me, body }) => {
    const tag =
      normalizeTag(check.text(body.tag, 'The hashtag', { most: 200 })) ?? refuse(400, 'That is no hashtag');
    const all = db.get<{ n: number }>('SELECT count(*) AS n FROM moment_tags WHERE tag = ?', tag)?.n ?? 0;
    // Of a common hashtag the newest are soon found among all Moments.
    const isCommon = all > COMMON_TAG;
    const tagged = isCommon
      ? `FROM ${VISIBLE_MOMENTS}
         WHERE EXISTS (SELECT 1 FROM moment_tags WHERE tag = :tag AND moment_id = moments.id)`
      : `FROM moment_tags CROSS JOIN ${VISIBLE_MOMENTS}
         WHERE moment_tags.tag = :tag AND moments.id = moment_tags.moment_id`;
    const rows = db.all<PageRow>(
      `SELECT moments.id, moments.created_at AS time ${tagged} AND moments.created_at < :before
       ORDER BY moments.created_at DESC LIMIT ${rowsFor(TAG_PAGE)}`,
      { me: me.id, tag, before: readPlace(body.before) },
    );
    const shown = () => db.get<{ n: number }>(`SELECT count(*) AS n ${tagged}`, { me: me.id, tag })?.n ?? 0;
    const count = isCommon ? all : shown();
    const { posts, next_before } = answer(me.id, rows, TAG_PAGE);
    return { tag, posts, count, next_before };
  });

  function answer(me: string, rows: PageRow[], size: number) {
    const room = fittingMoments(
      core,
      rows.slice(0, size).map(({ id }) => id),
    );
    const { page, next } = pageOf(rows, Math.min(size, room));
    const ids = page.map(({ id }) => id);
    return { posts: momentRecords(core, me, ids), has_more: next !== null, next_before: next };
  }
}
