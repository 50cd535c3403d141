import type { VoicePage } from '#/contract/voice';
import type { Core } from '../core';
import { now } from '../ids';
import type { PageRequest } from './customFeeds';
import { QUIET_LISTS, ranked, type Candidate } from './taste';
import { VISIBLE_POSTS, voicePostRecords } from './view';

/** The client sends no more ids than this; what it had before them is left out by age. */
const EXCLUDE_MOST = 300;
/** So many of the newest posts compete for the next places. */
const CANDIDATES = 300;

/** Leaves out what the phone has already, and what the viewer isn't interested in or has reported. */
const WANTED = `posts.id NOT IN (SELECT value FROM json_each(:exclude))
  AND posts.id NOT IN (
    SELECT post_id FROM post_marks WHERE account_id = :me AND kind = 'voice' AND mark = 'not_interested')
  AND posts.id NOT IN (
    SELECT content_id FROM reports WHERE reporter_id = :me AND kind = 'voice' AND content_id IS NOT NULL)`;

/** Everything the viewer may see, newest first. */
export function homePage(core: Core, me: string, { exclude, limit }: PageRequest): VoicePage {
  const newest =
    exclude.length < EXCLUDE_MOST
      ? undefined
      : core.db.get<{ time: number | null }>(
          'SELECT max(created_at) AS time FROM voice_posts WHERE id IN (SELECT value FROM json_each(?))',
          JSON.stringify(exclude),
        );
  const rows = core.db.all<{ id: string }>(
    `SELECT posts.id FROM ${VISIBLE_POSTS} WHERE posts.created_at <= :newest AND ${WANTED}
     ORDER BY posts.created_at DESC, posts.id LIMIT :most`,
    { me, now: now(), exclude: JSON.stringify(exclude), newest: newest?.time ?? 1e12, most: limit + 1 },
  );
  return pageOf(core, me, rows, limit);
}

/**
 * What fits the viewer's taste, fresh posts first. Posts that were heard, and one's own, come after all
 * others but never vanish. A custom feed has its topics; null is the feed of everything.
 */
export function rankedPage(
  core: Core,
  me: string,
  feed: { id: string; genres: string[] } | null,
  { exclude, limit }: PageRequest,
): VoicePage {
  const time = now();
  const isSeen = `(posts.author_id = :me OR EXISTS (
    SELECT 1 FROM post_watches WHERE viewer_id = :me AND kind = 'voice' AND post_id = posts.id
      AND (fraction > 0 OR source NOT IN ('${QUIET_LISTS.join("', '")}'))))`;
  const isOnTopic = `EXISTS (
    SELECT 1 FROM voice_genres WHERE post_id = posts.id AND genre IN (SELECT value FROM json_each(:genres)))`;

  const candidates = (seen: boolean, most: number) =>
    core.db.all<Candidate>(
      `SELECT posts.id, posts.created_at, ${seen ? 1 : 0} AS is_seen,
         (SELECT total(weight) FROM tastes WHERE account_id = :me AND feed_id = :feed AND (
            topic = '@' || posts.author_id OR topic IN (SELECT genre FROM voice_genres WHERE post_id = posts.id)
          )) AS taste
       FROM ${VISIBLE_POSTS}
       WHERE ${seen ? '' : 'NOT '}${isSeen} AND ${WANTED} ${feed ? `AND ${isOnTopic}` : ''}
       ORDER BY posts.created_at DESC LIMIT :most`,
      {
        me,
        now: time,
        exclude: JSON.stringify(exclude),
        most,
        feed: feed?.id ?? '',
        ...(feed && { genres: JSON.stringify(feed.genres) }),
      },
    );

  const fresh = candidates(false, CANDIDATES);
  // A phone that has had more than it can name would get the first ones again for ever.
  const isEnough = fresh.length > limit || exclude.length >= EXCLUDE_MOST;
  const found = isEnough ? fresh : [...fresh, ...candidates(true, CANDIDATES)];
  return pageOf(core, me, ranked(found, time), limit);
}

function pageOf(core: Core, me: string, rows: { id: string }[], limit: number): VoicePage {
  const ids = rows.slice(0, limit).map(({ id }) => id);
  return { posts: voicePostRecords(core, me, ids), more: rows.length > limit };
}
