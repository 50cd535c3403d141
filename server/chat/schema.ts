import type { Step } from '../db';

/** Messages of direct chats and groups alike; `chat_id` is a thread's or a group's id. */
export const CHAT_STEPS: Step[] = [
  {
    name: 'chat: messages',
    sql: `
      CREATE TABLE messages (
        id TEXT PRIMARY KEY,
        chat_id TEXT NOT NULL,
        sender_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        kind TEXT NOT NULL,
        text TEXT NOT NULL,
        media_id TEXT,
        duration_s REAL NOT NULL,
        -- the voice post, Moment or story that it shares; the kind says which
        shared_id TEXT,
        reply_to TEXT,
        -- as the sender's phone wrote it
        meta TEXT,
        unsent INTEGER NOT NULL DEFAULT 0,
        created_at REAL NOT NULL
      );
      -- No two share a time: pages go on from the time of their oldest message.
      CREATE UNIQUE INDEX messages_chat ON messages (chat_id, created_at);
      CREATE INDEX messages_sender ON messages (sender_id, chat_id);
      CREATE INDEX messages_media ON messages (media_id) WHERE media_id IS NOT NULL;

      CREATE TABLE message_likes (
        message_id TEXT NOT NULL REFERENCES messages ON DELETE CASCADE,
        account_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        emoji TEXT NOT NULL,
        created_at REAL NOT NULL,
        PRIMARY KEY (message_id, account_id)
      ) WITHOUT ROWID;
      CREATE INDEX message_likes_account ON message_likes (account_id);

      -- taken out of one person's view only
      CREATE TABLE hidden_messages (
        message_id TEXT NOT NULL REFERENCES messages ON DELETE CASCADE,
        account_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        PRIMARY KEY (message_id, account_id)
      ) WITHOUT ROWID;
      CREATE INDEX hidden_messages_account ON hidden_messages (account_id);
    `,
  },
  {
    name: 'chat: ids of retries',
    sql: `
      ALTER TABLE messages ADD COLUMN client_id TEXT;
      CREATE UNIQUE INDEX messages_client ON messages (sender_id, client_id) WHERE client_id IS NOT NULL;
    `,
  },
];
