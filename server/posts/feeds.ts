import * as check from '../check';
import type { Family } from '../core';
import { GENRES_MOST, readPage, serveCustomFeeds } from './customFeeds';
import { GENRES } from './genres';
import { homePage, rankedPage } from './ranking';

const PAGE = 15;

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
    const own = serveCustomFeeds(core, '/feeds', { feeds: 'voice_feeds', tastes: 'tastes' });

    core.readRoute('/feed', ({ me, body }) => {
      const scope = check.oneOf(body.scope, ['home', 'foryou'], 'The feed');
      const page = readPage(body, PAGE);
      return scope === 'home' ? homePage(core, me.id, page) : rankedPage(core, me.id, null, page);
    });

    core.readRoute('/feeds/posts', ({ me, body }) =>
      rankedPage(core, me.id, own(me.id, body.feed_id), readPage(body, PAGE)),
    );

    core.route('/feeds/genres', () => ({
      genres: GENRES.map(({ id, label }) => ({ id, label })),
      max: GENRES_MOST,
    }));
  },
};
