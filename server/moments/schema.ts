import type { Step } from '../db';

export const MOMENT_STEPS: Step[] = [
  {
    name: 'moments',
    sql: `
      CREATE TABLE moments (
        id TEXT PRIMARY KEY,
        author_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        caption TEXT NOT NULL,
        tags TEXT NOT NULL,
        media_kind TEXT NOT NULL,
        -- the upload that it was made from: a client that lost the reply sends it again
        source_id TEXT NOT NULL UNIQUE,
        media_id TEXT NOT NULL,
        poster_id TEXT,
        duration_s INTEGER NOT NULL,
        aspect REAL,
        edit TEXT,
        created_at REAL NOT NULL,
        -- when others get to see it; null while its video is being cut
        ready_at REAL,
        views INTEGER NOT NULL DEFAULT 0
      );
      CREATE INDEX moments_created ON moments (created_at);
      CREATE INDEX moments_author ON moments (author_id, created_at);

      CREATE TABLE moment_tags (
        tag TEXT NOT NULL,
        moment_id TEXT NOT NULL REFERENCES moments ON DELETE CASCADE,
        PRIMARY KEY (tag, moment_id)
      ) WITHOUT ROWID;
      CREATE INDEX moment_tags_moment ON moment_tags (moment_id);

      CREATE TABLE moment_genres (
        moment_id TEXT NOT NULL REFERENCES moments ON DELETE CASCADE,
        genre TEXT NOT NULL,
        PRIMARY KEY (moment_id, genre)
      ) WITHOUT ROWID;

      CREATE TABLE moment_feeds (
        id TEXT PRIMARY KEY,
        account_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        name TEXT NOT NULL,
        genres TEXT NOT NULL,
        created_at REAL NOT NULL
      );
      CREATE INDEX moment_feeds_account ON moment_feeds (account_id, created_at);

      -- What somebody likes to see: topics, and authors as "@" and their id.
      CREATE TABLE moment_tastes (
        account_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        -- '' for everything outside custom feeds
        feed_id TEXT NOT NULL,
        topic TEXT NOT NULL,
        weight REAL NOT NULL,
        PRIMARY KEY (account_id, feed_id, topic)
      ) WITHOUT ROWID;
    `,
  },
  {
    name: 'moments: ids of retries',
    sql: `
      ALTER TABLE moments ADD COLUMN client_id TEXT;
      CREATE UNIQUE INDEX moments_client ON moments (author_id, client_id) WHERE client_id IS NOT NULL;
    `,
  },
];
