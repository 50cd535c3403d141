import type { Cursor } from '#/contract';
import { normalizeTag } from '#/lib/captionTags';
import * as check from '../check';
import type { Core } from '../core';
import { refuse } from '../refusal';
import { momentRecords, VISIBLE_MOMENTS } from './view';

interface Row {
  id: string;
  /** Its place in the list. */
  time: number;
}

/** Profiles ask for one page only. */
const PROFILE_MOST = 200;
const SAVED_PAGE = 30;
const TAG_PAGE = 12;
const LATEST = 1e12;

export function serveLists(core: Core): void {
  const { route, db, people } = core;

  route('/visual/user', ({ me, body }) => {
    const author = people.reach(me.id, body).id;
    const rows = db.all<Row>(
      `SELECT moments.id, moments.created_at AS time FROM ${VISIBLE_MOMENTS}
       WHERE moments.author_id = :author AND moments.created_at < :before
       ORDER BY moments.created_at DESC LIMIT ${PROFILE_MOST + 1}`,
      { me: me.id, author, before: readPlace(body.before) },
    );
    return pageOf(me.id, rows, PROFILE_MOST);
  });

  route('/visual/saved', ({ me, body }) => {
    const rows = db.all<Row>(
      `SELECT moments.id, marks.created_at AS time FROM post_marks AS marks CROSS JOIN ${VISIBLE_MOMENTS}
       WHERE marks.account_id = :me AND marks.kind = 'moment' AND marks.mark = 'save'
         AND moments.id = marks.post_id AND marks.created_at < :before
       ORDER BY marks.created_at DESC LIMIT ${SAVED_PAGE + 1}`,
      { me: me.id, before: readPlace(body.before) },
    );
    return pageOf(me.id, rows, SAVED_PAGE);
  });

  route('/visual/tag', ({ me, body }) => {
    const tag =
      normalizeTag(check.text(body.tag, 'The hashtag', { most: 200 })) ?? refuse(400, 'That is no hashtag');
    const tagged = `FROM moment_tags CROSS JOIN ${VISIBLE_MOMENTS}
      WHERE moment_tags.tag = :tag AND moments.id = moment_tags.moment_id`;
    const rows = db.all<Row>(
      `SELECT moments.id, moments.created_at AS time ${tagged} AND moments.created_at < :before
       ORDER BY moments.created_at DESC LIMIT ${TAG_PAGE + 1}`,
      { me: me.id, tag, before: readPlace(body.before) },
    );
    const count = db.get<{ n: number }>(`SELECT count(*) AS n ${tagged}`, { me: me.id, tag })?.n ?? 0;
    const { posts, next_before } = pageOf(me.id, rows, TAG_PAGE);
    return { tag, posts, count, next_before };
  });

  /** The rows hold one more than the page when there is more to come. */
  function pageOf(me: string, rows: Row[], size: number) {
    const shown = rows.slice(0, size);
    const next: Cursor | null = rows.length > size ? String(shown.at(-1)?.time) : null;
    const ids = shown.map(({ id }) => id);
    return { posts: momentRecords(core, me, ids), has_more: next !== null, next_before: next };
  }
}

function readPlace(value: unknown): number {
  const place = check.optionalText(value, 'The place in the list', { most: 30 });
  const time = place === null ? LATEST : Number(place);
  return Number.isFinite(time) ? time : refuse(400, "That place in the list isn't known");
}
