import type { MomentPage } from '#/contract/moments';
import type { Core } from '../core';
import { now } from '../ids';
import type { PageRequest } from '../posts/customFeeds';
import { LEARN, ranked, type Candidate } from '../posts/taste';
import { fittingMoments } from './length';
import { momentRecords, VISIBLE_MOMENTS } from './view';

/** So many of the newest Moments compete for the next places. */
const CANDIDATES = 300;

const IS_ON_TOPIC = `EXISTS (SELECT 1 FROM moment_genres
  WHERE moment_id = moments.id AND genre IN (SELECT value FROM json_each(:genres)))`;

/** What somebody watched is seen, and so is their own once an hour has passed. */
const IS_SEEN = `((moments.author_id = :me AND moments.created_at < :now - 3600) OR EXISTS (
  SELECT 1 FROM post_watches WHERE viewer_id = :me AND kind = 'moment' AND post_id = moments.id))`;

/**
 * What fits the viewer's taste, fresh Moments first. Those that were seen come after all others but never
 * vanish. A custom feed has its topics; null is the feed of everything.
 */
export function rankedPage(
  core: Core,
  me: string,
  feed: { id: string; genres: string[] } | null,
  { exclude, limit }: PageRequest,
): MomentPage {
  const time = now();
  const candidates = (isSeen: boolean) =>
    core.db.all<Candidate>(
      `SELECT moments.id, moments.created_at, ${isSeen ? 1 : 0} AS is_seen,
         (SELECT total(weight) FROM moment_tastes WHERE account_id = :me AND feed_id = :feed AND (
            topic = '@' || moments.author_id
            OR topic IN (SELECT genre FROM moment_genres WHERE moment_id = moments.id))) AS taste
       FROM ${VISIBLE_MOMENTS}
       WHERE ${isSeen ? '' : 'NOT '}${IS_SEEN} AND ${feed ? IS_ON_TOPIC : 'true'}
         AND moments.id NOT IN (SELECT value FROM json_each(:exclude))
         AND moments.id NOT IN (
           SELECT post_id FROM post_marks WHERE account_id = :me AND kind = 'moment' AND mark = 'not_interested')
         AND moments.id NOT IN (
           SELECT content_id FROM reports WHERE reporter_id = :me AND kind = 'moment' AND content_id IS NOT NULL)
       ORDER BY moments.created_at DESC LIMIT ${CANDIDATES}`,
      {
        me,
        now: time,
        exclude: JSON.stringify(exclude),
        feed: feed?.id ?? '',
        ...(feed && { genres: JSON.stringify(feed.genres) }),
      },
    );

  const fresh = candidates(false);
  const found = fresh.length > limit ? fresh : [...fresh, ...candidates(true)];
  const best = ranked(found, time);
  const wanted = best.slice(0, limit).map(({ id }) => id);
  const ids = wanted.slice(0, fittingMoments(core, wanted));
  return { posts: momentRecords(core, me, ids), has_more: best.length > ids.length, next_before: null };
}

/**
 * Learns about the Moment's topics and author. What happens in a custom feed teaches the viewer's feeds that
 * the Moment belongs to, and never the feed of everything, which learns from all other places. Where nobody
 * knows the place, both learn.
 */
export function learnFrom(
  { db }: Core,
  me: string,
  moment: string,
  lesson: number,
  place: 'custom' | 'elsewhere' | 'unknown' = 'unknown',
): void {
  db.run(
    `INSERT INTO moment_tastes (account_id, feed_id, topic, weight)
     SELECT :me, feeds.id, topics.topic, :lesson FROM (
       SELECT '' AS id WHERE :place <> 'custom'
       UNION SELECT moment_feeds.id FROM moment_feeds, json_each(moment_feeds.genres) AS chosen
         WHERE account_id = :me AND :place <> 'elsewhere'
           AND chosen.value IN (SELECT genre FROM moment_genres WHERE moment_id = :moment)
     ) AS feeds CROSS JOIN (
       SELECT genre AS topic FROM moment_genres WHERE moment_id = :moment
       UNION SELECT '@' || author_id FROM moments WHERE id = :moment AND author_id <> :me
     ) AS topics
     WHERE true
     ON CONFLICT DO UPDATE SET ${LEARN}`,
    { me, moment, lesson, place },
  );
}
