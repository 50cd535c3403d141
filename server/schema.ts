import type { Step } from './db';

/** The tables that several families lean on. A family's own tables stand in its own file. */
export const SHARED_STEPS: Step[] = [
  {
    name: 'accounts',
    sql: `
      CREATE TABLE accounts (
        id TEXT PRIMARY KEY,
        username TEXT NOT NULL UNIQUE COLLATE NOCASE,
        name TEXT NOT NULL,
        password TEXT NOT NULL,
        email TEXT UNIQUE COLLATE NOCASE,
        phone TEXT UNIQUE,
        birth_date TEXT NOT NULL,
        created_at REAL NOT NULL,
        last_seen REAL,
        is_admin INTEGER NOT NULL DEFAULT 0,

        bio TEXT NOT NULL DEFAULT '',
        gender TEXT NOT NULL DEFAULT '',
        avatar_kind TEXT,
        avatar_ref TEXT,
        ring TEXT,
        intro_ref TEXT,
        intro_dur REAL,

        is_private INTEGER NOT NULL DEFAULT 0,
        suggestible INTEGER NOT NULL DEFAULT 1,
        sensitivity INTEGER NOT NULL DEFAULT 70,
        msg_requests TEXT NOT NULL DEFAULT 'everyone',
        group_add TEXT NOT NULL DEFAULT 'everyone',
        read_receipts INTEGER NOT NULL DEFAULT 1,
        activity_status INTEGER NOT NULL DEFAULT 1,

        -- Where the codes of the second factor go; null while that method is off.
        twofa_email TEXT,
        twofa_phone TEXT,
        totp_secret BLOB,

        -- null while the account is in good standing
        suspended_reason TEXT,
        restricted_until INTEGER,
        restricted_reason TEXT,

        invite_code TEXT NOT NULL UNIQUE,
        invited_by TEXT REFERENCES accounts ON DELETE SET NULL
      );
      CREATE INDEX accounts_invited ON accounts (invited_by);

      CREATE TABLE username_changes (
        account_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        changed_at REAL NOT NULL
      );
      CREATE INDEX username_changes_account ON username_changes (account_id);

      CREATE TABLE sessions (
        id TEXT PRIMARY KEY,
        account_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        token TEXT NOT NULL UNIQUE,
        created_at REAL NOT NULL,
        -- when it last heard that its account is suspended
        walled_at REAL
      );
      CREATE INDEX sessions_account ON sessions (account_id);
    `,
  },
  {
    name: 'codes',
    sql: `
      CREATE TABLE codes (
        purpose TEXT NOT NULL,
        owner TEXT NOT NULL,
        address TEXT NOT NULL,
        code TEXT NOT NULL,
        wrong INTEGER NOT NULL DEFAULT 0,
        expires_at REAL NOT NULL,
        PRIMARY KEY (purpose, owner)
      );
      CREATE TABLE tickets (
        ticket TEXT PRIMARY KEY,
        purpose TEXT NOT NULL,
        subject TEXT NOT NULL,
        expires_at REAL NOT NULL
      );
      CREATE TABLE outbox (
        id INTEGER PRIMARY KEY AUTOINCREMENT,
        address TEXT NOT NULL,
        body TEXT NOT NULL,
        sent_at REAL NOT NULL
      );
    `,
  },
  {
    name: 'people',
    sql: `
      CREATE TABLE follows (
        follower_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        followed_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        created_at REAL NOT NULL,
        PRIMARY KEY (follower_id, followed_id)
      ) WITHOUT ROWID;
      CREATE INDEX follows_followed ON follows (followed_id, follower_id);

      CREATE TABLE follow_requests (
        follower_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        followed_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        created_at REAL NOT NULL,
        PRIMARY KEY (followed_id, follower_id)
      ) WITHOUT ROWID;
      CREATE INDEX follow_requests_follower ON follow_requests (follower_id);

      CREATE TABLE blocks (
        blocker_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        blocked_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        created_at REAL NOT NULL,
        PRIMARY KEY (blocker_id, blocked_id)
      ) WITHOUT ROWID;
      CREATE INDEX blocks_blocked ON blocks (blocked_id, blocker_id);

      CREATE TABLE notifications (
        id TEXT PRIMARY KEY,
        account_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        -- null: the notice comes from the app itself, and text is its whole sentence
        actor_id TEXT REFERENCES accounts ON DELETE CASCADE,
        kind TEXT NOT NULL,
        target TEXT,
        post_id TEXT,
        comment_id TEXT,
        text TEXT,
        comment_text TEXT,
        created_at REAL NOT NULL,
        read INTEGER NOT NULL DEFAULT 0
      );
      CREATE INDEX notifications_account ON notifications (account_id, created_at);
      CREATE INDEX notifications_actor ON notifications (actor_id);
    `,
  },
  {
    name: 'events',
    sql: `
      CREATE TABLE events (
        -- AUTOINCREMENT never gives a number twice, so cursors stay good when old rows go.
        id INTEGER PRIMARY KEY AUTOINCREMENT,
        account_id TEXT NOT NULL,
        except_session TEXT,
        body TEXT NOT NULL,
        created_at REAL NOT NULL
      );
      CREATE INDEX events_account ON events (account_id, id);
    `,
  },
  { name: 'events: pages', sql: 'ALTER TABLE events RENAME COLUMN except_session TO except_page;' },
  {
    name: 'media',
    sql: `
      CREATE TABLE media (
        id TEXT PRIMARY KEY,
        owner_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        kind TEXT NOT NULL,
        type TEXT NOT NULL,
        size INTEGER NOT NULL,
        -- of pictures and videos: width by height
        aspect REAL,
        -- of sound and video, where it is known
        duration_s REAL,
        poster_id TEXT,
        created_at REAL NOT NULL
      );
      CREATE INDEX media_owner ON media (owner_id);

      CREATE TABLE secrets (name TEXT PRIMARY KEY, value BLOB NOT NULL);
    `,
  },
  {
    name: 'media: files that outlive accounts',
    sql: `
      -- Without a reference to the owner: what a report names stays when its account goes.
      CREATE TABLE kept_media (
        id TEXT PRIMARY KEY,
        owner_id TEXT NOT NULL,
        kind TEXT NOT NULL,
        type TEXT NOT NULL,
        size INTEGER NOT NULL,
        aspect REAL,
        duration_s REAL,
        poster_id TEXT,
        created_at REAL NOT NULL
      );
      INSERT INTO kept_media SELECT * FROM media;
      DROP TABLE media;
      ALTER TABLE kept_media RENAME TO media;
      CREATE INDEX media_owner ON media (owner_id);
    `,
  },
  {
    name: 'media: files to remove',
    sql: 'CREATE TABLE gone_files (path TEXT PRIMARY KEY) WITHOUT ROWID;',
  },
  {
    name: 'notifications: what they are about',
    sql: `
      CREATE INDEX notifications_post ON notifications (post_id, actor_id);
      CREATE INDEX notifications_comment ON notifications (comment_id) WHERE comment_id IS NOT NULL;
    `,
  },
  {
    name: 'accounts: the suspended',
    sql: 'CREATE INDEX accounts_suspended ON accounts (id) WHERE suspended_reason IS NOT NULL;',
  },
  {
    name: 'notifications: of one person to another',
    sql: `
      -- Those about following have no post: without the receiver all that somebody ever caused are looked through.
      DROP INDEX notifications_post;
      CREATE INDEX notifications_post ON notifications (post_id, actor_id, account_id);
    `,
  },
  {
    name: 'notifications: what each person caused',
    sql: 'CREATE INDEX notifications_share ON notifications (account_id, actor_id, created_at);',
  },
  {
    name: 'notifications: the unread',
    sql: 'CREATE INDEX notifications_unread ON notifications (account_id) WHERE read = 0;',
  },
  {
    name: 'people: followers by time, and how many',
    sql: `
      DROP INDEX follows_followed;
      CREATE INDEX follows_followed ON follows (followed_id, created_at DESC);
      CREATE INDEX follows_follower ON follows (follower_id, created_at DESC);

      -- Suggestions and searches ask it of everybody at once.
      ALTER TABLE accounts ADD COLUMN followers INTEGER NOT NULL DEFAULT 0;
      UPDATE accounts SET followers = (SELECT count(*) FROM follows WHERE followed_id = accounts.id);
      CREATE INDEX accounts_followers ON accounts (followers);
      CREATE TRIGGER follows_begun AFTER INSERT ON follows BEGIN
        UPDATE accounts SET followers = followers + 1 WHERE id = new.followed_id;
      END;
      CREATE TRIGGER follows_ended AFTER DELETE ON follows BEGIN
        UPDATE accounts SET followers = followers - 1 WHERE id = old.followed_id;
      END;
    `,
  },
];
