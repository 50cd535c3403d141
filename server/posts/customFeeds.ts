import type { CustomFeed } from '#/contract/feeds';
import * as check from '../check';
import type { Core } from '../core';
import { newId, now } from '../ids';
import { refuse } from '../refusal';
import { GENRES } from './genres';

export const GENRES_MOST = 5;
const FEEDS_MOST = 10;
const NAME_MOST = 24;
const PAGE_MOST = 50;
const GENRE_IDS = GENRES.map(({ id }) => id);

/** Where a kind of feed keeps itself, and what it learned. */
interface Tables {
  feeds: 'voice_feeds' | 'moment_feeds';
  tastes: 'tastes' | 'moment_tastes';
}

/**
 * The calls for feeds that people put together from topics: the same for voices and for Moments. Answers a function
 * that finds one of the caller's feeds.
 */
export function serveCustomFeeds(
  { route, db }: Core,
  prefix: '/feeds' | '/visual/feeds',
  tables: Tables,
): (me: string, id: unknown) => CustomFeed {
  route(`${prefix}/list`, ({ me }) => ({ feeds: feedsOf(me.id) }));

  route(`${prefix}/create`, ({ me, body }) => {
    const feed = { id: newId(), name: readName(body.name), genres: readGenres(body.genres) };
    // A phone that missed the answer asks again, and gets the feed that it has made.
    const isSame = ({ name, genres }: CustomFeed) =>
      name === feed.name && genres.join() === feed.genres.join();
    const made = feedsOf(me.id).find(isSame);
    if (made) return made;
    if (feedsOf(me.id).length >= FEEDS_MOST) refuse(409, `You can have up to ${FEEDS_MOST} feeds`);
    db.run(
      `INSERT INTO ${tables.feeds} (id, account_id, name, genres, created_at) VALUES (?, ?, ?, ?, ?)`,
      feed.id,
      me.id,
      feed.name,
      JSON.stringify(feed.genres),
      now(),
    );
    return feed;
  });

  route(`${prefix}/update`, ({ me, body }) => {
    const old = own(me.id, body.feed_id);
    const feed = {
      id: old.id,
      name: body.name === undefined ? old.name : readName(body.name),
      genres: body.genres === undefined ? old.genres : readGenres(body.genres),
    };
    db.run(
      `UPDATE ${tables.feeds} SET name = ?, genres = ? WHERE id = ?`,
      feed.name,
      JSON.stringify(feed.genres),
      feed.id,
    );
    const isSameTopics = [...feed.genres].sort().join() === [...old.genres].sort().join();
    if (!isSameTopics) forgetTaste(me.id, feed.id);
    return feed;
  });

  route(`${prefix}/delete`, ({ me, body }) => {
    const id = check.id(body.feed_id, 'The feed');
    const isGone = db.run(`DELETE FROM ${tables.feeds} WHERE id = ? AND account_id = ?`, id, me.id) > 0;
    if (isGone) forgetTaste(me.id, id);
  });

  return own;

  function own(me: string, value: unknown): CustomFeed {
    const id = check.id(value, 'The feed');
    return feedsOf(me).find((feed) => feed.id === id) ?? refuse(404, "That feed isn't there any more");
  }

  function feedsOf(me: string): CustomFeed[] {
    const sql = `SELECT id, name, genres FROM ${tables.feeds} WHERE account_id = ? ORDER BY created_at`;
    const rows = db.all<{ id: string; name: string; genres: string }>(sql, me);
    return rows.map((row) => ({ ...row, genres: JSON.parse(row.genres) as string[] }));
  }

  function forgetTaste(me: string, feed: string): void {
    db.run(`DELETE FROM ${tables.tastes} WHERE account_id = ? AND feed_id = ?`, me, feed);
  }
}

export interface PageRequest {
  /** Ids that the caller has already. */
  exclude: string[];
  limit: number;
}

/** `usual`: how many a page holds when the caller doesn't say. */
export function readPage(
  { exclude, limit }: { exclude?: unknown; limit?: unknown },
  usual: number,
): PageRequest {
  return {
    exclude: check.list(exclude, 'What was shown already', check.id),
    limit: check.optionalNumber(limit, 'The limit', { least: 1, most: PAGE_MOST, whole: true }) ?? usual,
  };
}

function readName(value: unknown): string {
  return check.text(value, 'The name', { most: NAME_MOST }).trim();
}

function readGenres(value: unknown): string[] {
  const chosen = check.list(value, 'The topics', (each) => check.oneOf(each, GENRE_IDS, 'A topic'), {
    most: 100,
  });
  const genres = [...new Set(chosen)];
  if (genres.length === 0) refuse(400, 'Choose at least one topic');
  if (genres.length > GENRES_MOST) refuse(400, `Choose up to ${GENRES_MOST} topics`);
  return genres;
}
