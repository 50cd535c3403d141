import type { Step } from '../db';

export const STORY_STEPS: Step[] = [
  {
    name: 'stories',
    sql: `
      CREATE TABLE stories (
        id TEXT PRIMARY KEY,
        author_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        kind TEXT NOT NULL,
        media_id TEXT NOT NULL,
        background TEXT,
        overlays TEXT,
        caption TEXT NOT NULL,
        comments_off INTEGER NOT NULL DEFAULT 0,
        -- 0 to 100; it is covered for whoever wants less than that
        sensitivity INTEGER NOT NULL DEFAULT 0,
        created_at REAL NOT NULL
      );
      CREATE INDEX stories_author ON stories (author_id, created_at);

      CREATE TABLE story_views (
        story_id TEXT NOT NULL REFERENCES stories ON DELETE CASCADE,
        account_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        created_at REAL NOT NULL,
        PRIMARY KEY (story_id, account_id)
      ) WITHOUT ROWID;
      CREATE INDEX story_views_account ON story_views (account_id);

      CREATE TABLE story_likes (
        story_id TEXT NOT NULL REFERENCES stories ON DELETE CASCADE,
        account_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        created_at REAL NOT NULL,
        PRIMARY KEY (story_id, account_id)
      ) WITHOUT ROWID;
      CREATE INDEX story_likes_account ON story_likes (account_id);

      CREATE TABLE story_comments (
        id TEXT PRIMARY KEY,
        story_id TEXT NOT NULL REFERENCES stories ON DELETE CASCADE,
        -- always a top-level comment
        parent_id TEXT REFERENCES story_comments ON DELETE CASCADE,
        author_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        text TEXT NOT NULL,
        created_at REAL NOT NULL
      );
      CREATE INDEX story_comments_story ON story_comments (story_id, created_at);
      CREATE INDEX story_comments_parent ON story_comments (parent_id);
      CREATE INDEX story_comments_author ON story_comments (author_id, created_at);

      -- From whom somebody keeps their stories.
      CREATE TABLE story_hides (
        owner_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        hidden_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        created_at REAL NOT NULL,
        PRIMARY KEY (owner_id, hidden_id)
      ) WITHOUT ROWID;
      CREATE INDEX story_hides_hidden ON story_hides (hidden_id);

      -- The uploads of a story, a highlight's item or a highlight: they go with the last one that needs them.
      CREATE TABLE story_media (
        holder_id TEXT NOT NULL,
        media_id TEXT NOT NULL,
        PRIMARY KEY (holder_id, media_id)
      ) WITHOUT ROWID;
      CREATE INDEX story_media_media ON story_media (media_id);
    `,
  },
  {
    name: 'highlights',
    sql: `
      CREATE TABLE highlights (
        id TEXT PRIMARY KEY,
        owner_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        name TEXT NOT NULL,
        cover_media_id TEXT,
        created_at REAL NOT NULL
      );
      CREATE INDEX highlights_owner ON highlights (owner_id, created_at);

      -- Copies, since they outlive their stories.
      CREATE TABLE highlight_items (
        id TEXT PRIMARY KEY,
        highlight_id TEXT NOT NULL REFERENCES highlights ON DELETE CASCADE,
        -- Stays when that is deleted.
        story_id TEXT NOT NULL,
        kind TEXT NOT NULL,
        media_id TEXT NOT NULL,
        background TEXT,
        overlays TEXT,
        caption TEXT NOT NULL,
        sensitivity INTEGER NOT NULL,
        created_at REAL NOT NULL,
        added_at REAL NOT NULL
      );
      CREATE INDEX highlight_items_highlight ON highlight_items (highlight_id, added_at);
      CREATE INDEX highlight_items_story ON highlight_items (story_id);
    `,
  },
  {
    name: 'stories: ids of retries',
    sql: `
      ALTER TABLE stories ADD COLUMN client_id TEXT;
      CREATE UNIQUE INDEX stories_client ON stories (author_id, client_id) WHERE client_id IS NOT NULL;
      ALTER TABLE story_comments ADD COLUMN client_id TEXT;
      CREATE UNIQUE INDEX story_comments_client ON story_comments (author_id, client_id)
        WHERE client_id IS NOT NULL;
    `,
  },
  {
    name: 'stories: the size of their layers',
    sql: `
      ALTER TABLE stories ADD COLUMN overlays_length INTEGER NOT NULL DEFAULT 0;
      UPDATE stories SET overlays_length = length(overlays) WHERE overlays IS NOT NULL;
    `,
  },
  {
    name: 'highlights: which copies are of one story',
    sql: `
      -- Copies of deleted stories had lost its id. They are known by the same file and time, and get one of their own.
      UPDATE highlight_items SET story_id = first.id
      FROM (SELECT min(id) AS id, media_id, created_at FROM highlight_items GROUP BY media_id, created_at) AS first
      WHERE story_id = '' AND highlight_items.media_id = first.media_id
        AND highlight_items.created_at = first.created_at;
    `,
  },
  {
    name: 'highlights: from which story a cover was taken',
    sql: `
      CREATE INDEX highlight_items_media ON highlight_items (highlight_id, media_id);
      CREATE INDEX media_poster ON media (poster_id) WHERE poster_id IS NOT NULL;
    `,
  },
  {
    name: 'stories: who saw and liked them goes after them',
    sql: `
      -- Without a reference to the story: somebody well known has tens of thousands of each, which would go with it.
      CREATE TABLE new_views (
        story_id TEXT NOT NULL,
        account_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        created_at REAL NOT NULL,
        PRIMARY KEY (story_id, account_id)
      ) WITHOUT ROWID;
      INSERT INTO new_views SELECT * FROM story_views;
      DROP TABLE story_views;
      ALTER TABLE new_views RENAME TO story_views;
      CREATE INDEX story_views_account ON story_views (account_id);

      CREATE TABLE new_likes (
        story_id TEXT NOT NULL,
        account_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        created_at REAL NOT NULL,
        PRIMARY KEY (story_id, account_id)
      ) WITHOUT ROWID;
      INSERT INTO new_likes SELECT * FROM story_likes;
      DROP TABLE story_likes;
      ALTER TABLE new_likes RENAME TO story_likes;
      CREATE INDEX story_likes_account ON story_likes (account_id);
    `,
  },
];
