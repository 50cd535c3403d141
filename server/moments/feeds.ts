import type { CustomFeed } from '#/contract/feeds';
import * as check from '../check';
import type { Core } from '../core';
import { GENRES } from '../genres';
import { newId, now } from '../ids';
import { refuse } from '../refusal';
import { rankedPage, type PageRequest } from './ranking';

const FEEDS_MOST = 10;
const GENRES_MOST = 5;
const NAME_MOST = 24;
const PAGE = 10;
const PAGE_MOST = 50;

/** The feed of everything, and the feeds that people put together from topics. */
export function serveFeeds(core: Core): void {
  const { route, db } = core;

  route('/visual/feed', ({ me, body }) => rankedPage(core, me.id, null, readRequest(body)));

  route('/visual/feeds/posts', ({ me, body }) =>
    rankedPage(core, me.id, own(me.id, body.feed_id), readRequest(body)),
  );

  route('/visual/feeds/list', ({ me }) => ({ feeds: feedsOf(me.id) }));

  route('/visual/feeds/create', ({ me, body }) => {
    const feed = { id: newId(), name: readName(body.name), genres: readGenres(body.genres) };
    if (feedsOf(me.id).length >= FEEDS_MOST) refuse(409, `You can have up to ${FEEDS_MOST} feeds`);
    db.run(
      'INSERT INTO moment_feeds (id, account_id, name, genres, created_at) VALUES (?, ?, ?, ?, ?)',
      ...[feed.id, me.id, feed.name, JSON.stringify(feed.genres), now()],
    );
    return feed;
  });

  route('/visual/feeds/update', ({ me, body }) => {
    const old = own(me.id, body.feed_id);
    const feed = {
      id: old.id,
      name: body.name === undefined ? old.name : readName(body.name),
      genres: body.genres === undefined ? old.genres : readGenres(body.genres),
    };
    db.run(
      'UPDATE moment_feeds SET name = ?, genres = ? WHERE id = ?',
      ...[feed.name, JSON.stringify(feed.genres), feed.id],
    );
    const isSameTopics = [...feed.genres].sort().join() === [...old.genres].sort().join();
    if (!isSameTopics) forgetTaste(me.id, feed.id);
    return feed;
  });

  route('/visual/feeds/delete', ({ me, body }) => {
    const id = check.id(body.feed_id, 'The feed');
    const isGone = db.run('DELETE FROM moment_feeds WHERE id = ? AND account_id = ?', id, me.id) > 0;
    if (isGone) forgetTaste(me.id, id);
  });

  function feedsOf(me: string): CustomFeed[] {
    const rows = db.all<Row>('SELECT * FROM moment_feeds WHERE account_id = ? ORDER BY created_at', me);
    return rows.map(({ id, name, genres }) => ({ id, name, genres: JSON.parse(genres) as string[] }));
  }

  function own(me: string, value: unknown): CustomFeed {
    const id = check.id(value, 'The feed');
    return feedsOf(me).find((feed) => feed.id === id) ?? refuse(404, "That feed isn't there any more");
  }

  function forgetTaste(me: string, feed: string): void {
    db.run('DELETE FROM moment_tastes WHERE account_id = ? AND feed_id = ?', me, feed);
  }
}

interface Row {
  id: string;
  name: string;
  genres: string;
}

function readRequest({ exclude, limit }: { exclude?: unknown; limit?: unknown }): PageRequest {
  return {
    exclude: check.list(exclude, 'The Moments shown already', check.id),
    limit: check.optionalNumber(limit, 'The limit', { least: 1, most: PAGE_MOST, whole: true }) ?? PAGE,
  };
}

function readName(value: unknown): string {
  return check.text(value, 'The name', { most: NAME_MOST }).trim();
}

function readGenres(value: unknown): string[] {
  const known = GENRES.map(({ id }) => id);
  const chosen = check.list(value, 'The topics', (each) => check.oneOf(each, known, 'A topic'), {
    most: 100,
  });
  const genres = [...new Set(chosen)];
  if (genres.length === 0) refuse(400, 'Choose at least one topic');
  if (genres.length > GENRES_MOST) refuse(400, `Choose up to ${GENRES_MOST} topics`);
  return genres;
}
