import type { Family } from '../core';

export const notes: Family = {
  steps: [
    {
      name: 'notes: notes',
      sql: `
        CREATE TABLE notes (
          id TEXT PRIMARY KEY,
          author_id TEXT NOT NULL UNIQUE REFERENCES accounts ON DELETE CASCADE,
          kind TEXT NOT NULL,
          text TEXT NOT NULL,
          media_id TEXT,
          duration_s REAL NOT NULL,
          bg TEXT,
          font TEXT,
          created_at REAL NOT NULL
        );
      `,
    },
  ],
  routes() {},
};
