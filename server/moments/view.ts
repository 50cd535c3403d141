import type { MomentPost } from '#/contract/moments';
import type { MomentEdit } from '#/contract/overlays';
import type { Core } from '../core';
import { withoutCards } from '../layers';
import { KIVO } from '../people/people';
import { commentCount, OPEN_AUTHOR } from '../people/rights';
import { servedTo } from '../posts/stats';

/** A row of the table of Moments. */
export interface MomentRow {
  id: string;
  author_id: string;
  caption: string;
  tags: string;
  media_kind: MomentPost['media_kind'];
  source_id: string;
  media_id: string;
  poster_id: string | null;
  duration_s: number;
  aspect: number | null;
  edit: string | null;
  created_at: number;
  ready_at: number | null;
  views: number;
  /** What the author's phone calls it, over all its retries. */
  client_id: string | null;
}

interface SeenRow extends MomentRow {
  likes: number;
  shares: number;
  comments: number;
  liked: number;
  saved: number;
  following: number;
  followers_only: number;
}

/** Moments (as `moments`) that the viewer (:me) may see, with their authors (as `authors`). */
export const VISIBLE_MOMENTS = `moments CROSS JOIN accounts AS authors ON authors.id = moments.author_id
  AND (authors.id = :me OR (
    moments.ready_at IS NOT NULL AND ${OPEN_AUTHOR}))`;

const hasMark = (mark: string) => `EXISTS (SELECT 1 FROM post_marks
  WHERE kind = 'moment' AND post_id = moments.id AND mark = '${mark}' AND account_id = :me)`;

const COLUMNS =
  `id author_id caption tags media_kind source_id media_id poster_id duration_s aspect created_at ready_at
  views client_id`
    .split(/\s+/)
    .map((name) => `moments.${name}`)
    .join();

/** `edit`: an expression for it. */
const records = (edit: string) => `SELECT ${COLUMNS}, ${edit} AS edit,
    (SELECT count(*) FROM post_marks
       WHERE kind = 'moment' AND post_id = moments.id AND mark = 'like') AS likes,
    (SELECT count(*) FROM post_acts WHERE kind = 'moment' AND post_id = moments.id
       AND act IN ('share_dm', 'share_external')) AS shares,
    ${commentCount("'moment'", 'moments.id')} AS comments,
    ${hasMark('like')} AS liked, ${hasMark('save')} AS saved,
    EXISTS (SELECT 1 FROM follows WHERE follower_id = :me AND followed_id = moments.author_id) AS following,
    authors.is_private = 1 AND authors.id <> :me AS followers_only
  FROM json_each(:ids) AS wanted CROSS JOIN ${VISIBLE_MOMENTS}
  WHERE moments.id = wanted.value ORDER BY wanted.key`;
const RECORDS = records('moments.edit');
const PLAIN_RECORDS = records('NULL');

/** The Moment as this viewer gets it; null when it is gone or not for their eyes. */
export function momentRecord(core: Core, viewer: string, id: string): MomentPost | null {
  return momentRecords(core, viewer, [id])[0] ?? null;
}

/**
 * In the order of the ids, without those that are gone or not for the viewer's eyes. `plain`: without what lies over
 * them, which may be long.
 */
export function momentRecords(core: Core, viewer: string, ids: string[], plain = false): MomentPost[] {
  const rows = core.db.all<SeenRow>(plain ? PLAIN_RECORDS : RECORDS, {
    me: viewer,
    ids: JSON.stringify(ids),
  });
  const authors = core.people.summariesById(rows.map((row) => row.author_id));
  return rows.map((row) => {
    servedTo(core, 'moment', row.id, viewer);
    servedTo(core, 'person', row.author_id, viewer);
    const author = authors.get(row.author_id) ?? KIVO;
    return {
      id: row.id,
      author,
      handle: author.username,
      mine: row.author_id === viewer,
      following: row.following === 1,
      liked: row.liked === 1,
      likes: row.likes,
      saved: row.saved === 1,
      comments: row.comments,
      shares: row.shares,
      views: row.views,
      caption: row.caption,
      tags: JSON.parse(row.tags) as string[],
      media_kind: row.media_kind,
      media_id: row.media_id,
      ...(row.media_kind === 'video' && { play_id: row.media_id }),
      ...(row.poster_id !== null && { poster_id: row.poster_id }),
      duration_s: row.duration_s,
      ...(row.aspect !== null && { aspect: row.aspect }),
      edit: row.edit === null ? null : withoutCards(JSON.parse(row.edit) as MomentEdit),
      created_at: row.created_at,
      ...(row.followers_only === 1 && { followers_only: true }),
      ...(row.client_id !== null && row.author_id === viewer && { client_id: row.client_id }),
    };
  });
}

export function momentRow({ db }: Core, id: string): MomentRow | undefined {
  return db.get<MomentRow>('SELECT * FROM moments WHERE id = ?', id);
}
