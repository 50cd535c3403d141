import type { CustomFeed } from '#/contract/feeds';
import * as check from '../check';
import type { Family } from '../core';
import { GENRES } from '../genres';
import { newId, now } from '../ids';
import { homePage, rankedPage, type PageRequest } from '../posts/ranking';
import { refuse } from '../refusal';

const FEEDS_MOST = 10;
const GENRES_MOST = 5;
const NAME_MOST = 24;
const PAGE = 15;
const PAGE_MOST = 50;

export const feeds: Family = {
  steps: [
    {
      name: 'voice feeds',
      sql: `
        CREATE TABLE voice_feeds (
          id TEXT PRIMARY KEY,
          account_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
          name TEXT NOT NULL,
          genres TEXT NOT NULL,
          created_at REAL NOT NULL
        );
        CREATE INDEX voice_feeds_account ON voice_feeds (account_id, created_at);

        -- What somebody likes to hear: topics, and authors as "@" and their id.
        CREATE TABLE tastes (
          account_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
          -- '' for everything outside custom feeds
          feed_id TEXT NOT NULL,
          topic TEXT NOT NULL,
          weight REAL NOT NULL,
          PRIMARY KEY (account_id, feed_id, topic)
        ) WITHOUT ROWID;
      `,
    },
  ],
  routes(core) {
    const { route, db } = core;

    route('/feed', ({ me, body }) => {
      const scope = check.oneOf(body.scope, ['home', 'foryou'], 'The feed');
      const request = readRequest(body);
      return scope === 'home' ? homePage(core, me.id, request) : rankedPage(core, me.id, null, request);
    });

    route('/feeds/posts', ({ me, body }) =>
      rankedPage(core, me.id, own(me.id, body.feed_id), readRequest(body)),
    );

    route('/feeds/genres', () => ({
      genres: GENRES.map(({ id, label }) => ({ id, label })),
      max: GENRES_MOST,
    }));

    route('/feeds/list', ({ me }) => {
      const rows = db.all<Row>('SELECT * FROM voice_feeds WHERE account_id = ? ORDER BY created_at', me.id);
      return { feeds: rows.map(toFeed) };
    });

    route('/feeds/create', ({ me, body }) => {
      const feed = { id: newId(), name: readName(body.name), genres: readGenres(body.genres) };
      const count = db.get<{ n: number }>(
        'SELECT count(*) AS n FROM voice_feeds WHERE account_id = ?',
        me.id,
      );
      if ((count?.n ?? 0) >= FEEDS_MOST) refuse(409, `You can have up to ${FEEDS_MOST} feeds`);
      db.run(
        'INSERT INTO voice_feeds (id, account_id, name, genres, created_at) VALUES (?, ?, ?, ?, ?)',
        ...[feed.id, me.id, feed.name, JSON.stringify(feed.genres), now()],
      );
      return feed;
    });

    route('/feeds/update', ({ me, body }) => {
      const old = own(me.id, body.feed_id);
      const feed = {
        id: old.id,
        name: body.name === undefined ? old.name : readName(body.name),
        genres: body.genres === undefined ? old.genres : readGenres(body.genres),
      };
      db.run(
        'UPDATE voice_feeds SET name = ?, genres = ? WHERE id = ?',
        ...[feed.name, JSON.stringify(feed.genres), feed.id],
      );
      const isSameTopics = [...feed.genres].sort().join() === [...old.genres].sort().join();
      if (!isSameTopics) forgetTaste(me.id, feed.id);
      return feed;
    });

    route('/feeds/delete', ({ me, body }) => {
      const id = check.id(body.feed_id, 'The feed');
      if (db.run('DELETE FROM voice_feeds WHERE id = ? AND account_id = ?', id, me.id) > 0) {
        forgetTaste(me.id, id);
      }
    });

    function own(me: string, value: unknown): CustomFeed {
      const id = check.id(value, 'The feed');
      const row = db.get<Row>('SELECT * FROM voice_feeds WHERE id = ? AND account_id = ?', id, me);
      return row ? toFeed(row) : refuse(404, "That feed isn't there any more");
    }

    function forgetTaste(me: string, feed: string): void {
      db.run('DELETE FROM tastes WHERE account_id = ? AND feed_id = ?', me, feed);
    }
  },
};

interface Row {
  id: string;
  name: string;
  genres: string;
}

const toFeed = ({ id, name, genres }: Row): CustomFeed => ({
  id,
  name,
  genres: JSON.parse(genres) as string[],
});

function readRequest({ exclude, limit }: { exclude?: unknown; limit?: unknown }): PageRequest {
  return {
    exclude: check.list(exclude, 'The posts shown already', check.id),
    limit: check.optionalNumber(limit, 'The limit', { least: 1, most: PAGE_MOST, whole: true }) ?? PAGE,
  };
}

function readName(value: unknown): string {
  return check.text(value, 'The name', { most: NAME_MOST }).trim();
}

function readGenres(value: unknown): string[] {
  const known = GENRES.map(({ id }) => id);
  const genres = check.list(value, 'The topics', (each) => check.oneOf(each, known, 'A topic'), {
    most: 100,
  });
  if (genres.length === 0) refuse(400, 'Choose at least one topic');
  if (genres.length > GENRES_MOST) refuse(400, `Choose up to ${GENRES_MOST} topics`);
  return [...new Set(genres)];
}
