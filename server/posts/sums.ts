import type { Db, Step } from '../db';
import type { PostKind } from './stats';

/** Nobody who plays a post for less has stayed. */
const STAY_SECONDS = 3;
/** The last report of a play that ran to its end can lie a little before it. */
const FINISHED = 0.98;
const PUBLISHED = `coalesce(
  (SELECT created_at FROM voice_posts WHERE id = post_id), (SELECT created_at FROM moments WHERE id = post_id))`;
/** Replays wait in rows of their own for the visit that they belong to. */
export const REPLAY = 'replay';
/** How many steps of a post's length are told apart in what was reached. */
export const STEPS = 20;

/** Adds what the chosen rows of post_watches tell to the sums of their posts. */
const addSums = (chosen: string) => `
  WITH watches AS MATERIALIZED (
    SELECT kind, post_id, author_id, viewer_id, source, is_view, watch_s, fraction, replays, created_at,
      ${PUBLISHED} AS published, watch_s > 0 AS is_play,
      is_view = 1 AND NOT EXISTS (
        SELECT 1 FROM post_watches AS older WHERE older.viewer_id = now.viewer_id AND older.kind = now.kind
          AND older.post_id = now.post_id AND older.is_view = 1 AND older.rowid < now.rowid) AS is_first
    FROM post_watches AS now WHERE ${chosen} AND source <> '${REPLAY}'
  ), viewers AS (
    SELECT watches.*, accounts.birth_date, accounts.gender,
      EXISTS (SELECT 1 FROM follows WHERE follower_id = viewer_id AND followed_id = author_id) AS follows,
      EXISTS (SELECT 1 FROM post_watches AS older
        WHERE older.author_id = watches.author_id AND older.viewer_id = watches.viewer_id
          AND older.created_at < watches.created_at AND older.post_id <> watches.post_id
          AND older.is_view = 1) AS returns
    FROM watches JOIN accounts ON accounts.id = viewer_id WHERE is_view = 1
  )
  INSERT INTO post_sums (kind, post_id, what, key, count, watch_s)
  SELECT * FROM (
    SELECT kind, post_id, 'total', 'watches', 1, watch_s FROM watches
    UNION ALL SELECT kind, post_id, 'total', 'views', 1, watch_s FROM watches WHERE is_view = 1
    UNION ALL SELECT kind, post_id, 'total', 'viewers', 1, 0 FROM watches WHERE is_first
    UNION ALL SELECT kind, post_id, 'total', 'replays', replays, 0 FROM watches WHERE replays > 0
    UNION ALL SELECT kind, post_id, 'total', 'plays', 1, watch_s FROM watches WHERE is_play
    UNION ALL SELECT kind, post_id, 'total', 'stayed', 1, 0 FROM watches WHERE watch_s >= ${STAY_SECONDS}
    UNION ALL SELECT kind, post_id, 'total', 'finished', 1, 0 FROM watches
      WHERE is_play AND fraction >= ${FINISHED}
    UNION ALL SELECT kind, post_id, 'reached', CAST(fraction * ${STEPS} AS INTEGER), 1, 0 FROM watches WHERE is_play
    UNION ALL SELECT kind, post_id, 'source', source, 1, watch_s FROM watches WHERE is_view = 1
    UNION ALL SELECT kind, post_id, 'hour', CAST((created_at - published) / 3600 AS INTEGER), is_view, watch_s
      FROM watches WHERE published IS NOT NULL
    UNION ALL SELECT kind, post_id, 'minute', CAST(created_at / 60 AS INTEGER), 1, 0 FROM watches
      WHERE is_view = 1 AND created_at > unixepoch() - 3600
    UNION ALL SELECT kind, post_id, 'follows', follows, is_first, watch_s FROM viewers
    UNION ALL SELECT kind, post_id, 'returns', returns, 1, 0 FROM viewers WHERE is_first
    UNION ALL SELECT kind, post_id, 'gender', gender, 1, 0 FROM viewers WHERE is_first
    UNION ALL SELECT kind, post_id, 'age',
      (strftime('%Y%m%d', created_at, 'unixepoch') - replace(birth_date, '-', '')) / 10000, 1, 0
      FROM viewers WHERE is_first
  ) WHERE true
  ON CONFLICT DO UPDATE SET count = count + excluded.count, watch_s = watch_s + excluded.watch_s`;

/** These steps must run after those of all tables that the sums are made from. */
export const SUM_STEPS: Step[] = [
  {
    name: 'posts: sums of what was watched',
    sql: `
      -- What insights tell, added up as it happens: a post may have a million views.
      CREATE TABLE post_sums (
        kind TEXT NOT NULL,
        post_id TEXT NOT NULL,
        what TEXT NOT NULL,
        key ANY NOT NULL,
        count INTEGER NOT NULL,
        watch_s REAL NOT NULL,
        PRIMARY KEY (kind, post_id, what, key)
      ) WITHOUT ROWID;
      ${addSums('true')};
    `,
  },
];

/** Adds the row of post_watches that was written last. */
export function addToSums(db: Db, kind: PostKind, post: string): void {
  db.run(addSums('rowid = last_insert_rowid()'));
  db.run(
    `DELETE FROM post_sums WHERE kind = ? AND post_id = ? AND what = 'minute' AND key < unixepoch() / 60 - 60`,
    kind,
    post,
  );
}

/** Makes all sums anew, after views were moved to other times. */
export function addUpAnew(db: Db): void {
  db.run('DELETE FROM post_sums');
  db.run(addSums('true'));
}

interface Sum {
  count: number;
  watch_s: number;
}

export type Sums = ReturnType<typeof sumsOf>;

export function sumsOf(db: Db, kind: PostKind, post: string) {
  const rows = db.all<Sum & { what: string; key: string | number }>(
    'SELECT what, key, count, watch_s FROM post_sums WHERE kind = ? AND post_id = ?',
    kind,
    post,
  );
  const byWhat = new Map<string, Map<string, Sum>>();
  for (const { what, key, ...sum } of rows) {
    const group = byWhat.get(what) ?? new Map<string, Sum>();
    byWhat.set(what, group.set(String(key), sum));
  }
  const group = (what: string) => byWhat.get(what) ?? new Map<string, Sum>();
  return {
    group,
    of: (what: string, key: string | number): Sum => group(what).get(String(key)) ?? { count: 0, watch_s: 0 },
    /** Consecutive counts or seconds from a numbered one on. */
    series: (what: string, from: number, length: number, field: keyof Sum = 'count') =>
      Array.from({ length }, (_, at) => group(what).get(String(from + at))?.[field] ?? 0),
  };
}
