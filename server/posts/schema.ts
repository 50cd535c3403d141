import type { Step } from '../db';

export const POST_STEPS: Step[] = [
  {
    name: 'voice posts',
    sql: `
      CREATE TABLE voice_posts (
        id TEXT PRIMARY KEY,
        author_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        caption TEXT NOT NULL,
        topic TEXT NOT NULL,
        -- null for a post without a recording
        media_id TEXT,
        duration_s REAL NOT NULL,
        created_at REAL NOT NULL,
        -- when others get to see it; null while its words are still being worked out
        ready_at REAL,
        views INTEGER NOT NULL DEFAULT 0,
        -- 0 to 100; it is covered for whoever wants less than that
        sensitivity INTEGER NOT NULL DEFAULT 0,
        auto_caption TEXT NOT NULL DEFAULT '',
        auto_caption_lang TEXT NOT NULL DEFAULT '',
        auto_caption_words TEXT NOT NULL DEFAULT '[]',
        auto_caption_translated TEXT NOT NULL DEFAULT '',
        auto_caption_translated_words TEXT NOT NULL DEFAULT '[]'
      );
      CREATE INDEX voice_posts_created ON voice_posts (created_at);
      CREATE INDEX voice_posts_author ON voice_posts (author_id, created_at);

      CREATE TABLE voice_genres (
        post_id TEXT NOT NULL REFERENCES voice_posts ON DELETE CASCADE,
        genre TEXT NOT NULL,
        PRIMARY KEY (post_id, genre)
      ) WITHOUT ROWID;
      CREATE INDEX voice_genres_genre ON voice_genres (genre);
    `,
  },
  {
    name: 'what people do with posts',
    sql: `
      -- What somebody can switch on and off: a like, a save, a repost.
      CREATE TABLE post_marks (
        kind TEXT NOT NULL,
        post_id TEXT NOT NULL,
        mark TEXT NOT NULL,
        account_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        created_at REAL NOT NULL,
        PRIMARY KEY (kind, post_id, mark, account_id)
      ) WITHOUT ROWID;
      CREATE INDEX post_marks_account ON post_marks (account_id, kind, mark, created_at);

      -- What happens once and counts each time: a share, a look at the author's page, a follow from the post.
      CREATE TABLE post_acts (
        kind TEXT NOT NULL,
        post_id TEXT NOT NULL,
        act TEXT NOT NULL,
        account_id TEXT REFERENCES accounts ON DELETE CASCADE,
        created_at REAL NOT NULL
      );
      CREATE INDEX post_acts_post ON post_acts (kind, post_id, act);
      CREATE INDEX post_acts_account ON post_acts (account_id);

      -- Each time a post stood on somebody's screen.
      CREATE TABLE post_watches (
        kind TEXT NOT NULL,
        post_id TEXT NOT NULL,
        author_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        viewer_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        source TEXT NOT NULL,
        -- long enough to count as a view
        is_view INTEGER NOT NULL,
        watch_s REAL NOT NULL,
        -- the furthest point that was reached, 0 to 1
        fraction REAL NOT NULL,
        replays INTEGER NOT NULL,
        created_at REAL NOT NULL
      );
      CREATE INDEX post_watches_post ON post_watches (kind, post_id, created_at);
      CREATE INDEX post_watches_viewer ON post_watches (viewer_id, kind, post_id);
      CREATE INDEX post_watches_author ON post_watches (author_id, viewer_id, created_at);

      -- The hours, counted from 1970, in which somebody looked at posts.
      CREATE TABLE active_hours (
        account_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        hour INTEGER NOT NULL,
        PRIMARY KEY (account_id, hour)
      ) WITHOUT ROWID;
    `,
  },
  {
    name: 'what was heard of posts',
    sql: `
      -- Holds all that a feed asks of it, for thousands of posts at a time.
      DROP INDEX post_watches_viewer;
      CREATE INDEX post_watches_viewer ON post_watches (viewer_id, kind, post_id, source, fraction);
    `,
  },
  {
    name: 'voice posts: ids of retries',
    sql: `
      ALTER TABLE voice_posts ADD COLUMN client_id TEXT;
      CREATE UNIQUE INDEX voice_posts_client ON voice_posts (author_id, client_id) WHERE client_id IS NOT NULL;
    `,
  },
];
