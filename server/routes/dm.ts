import type { Family } from '../core';

export const dm: Family = {
  steps: [
    {
      name: 'dm: threads',
      sql: `
        CREATE TABLE threads (
          id TEXT PRIMARY KEY,
          theme TEXT,
          font TEXT,
          created_at REAL NOT NULL
        );
        -- The thread as each of the two has it; a chat with oneself has one side.
        CREATE TABLE thread_sides (
          thread_id TEXT NOT NULL REFERENCES threads ON DELETE CASCADE,
          user_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
          peer_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
          accepted INTEGER NOT NULL DEFAULT 0,
          hidden INTEGER NOT NULL DEFAULT 0,
          cleared_before REAL NOT NULL DEFAULT 0,
          pinned INTEGER NOT NULL DEFAULT 0,
          muted_msgs INTEGER NOT NULL DEFAULT 0,
          muted_calls INTEGER NOT NULL DEFAULT 0,
          read_at REAL NOT NULL DEFAULT 0,
          -- what the user calls the peer
          nickname TEXT,
          PRIMARY KEY (user_id, peer_id)
        ) WITHOUT ROWID;
        CREATE INDEX thread_sides_thread ON thread_sides (thread_id);
        CREATE INDEX thread_sides_peer ON thread_sides (peer_id);
      `,
    },
  ],
  routes() {},
};
