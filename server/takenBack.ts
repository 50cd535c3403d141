import type { ReportedKind } from '#/contract/admin';
import { isService, sentBefore } from './chat/acts';
import * as check from './check';
import type { Core, Family } from './core';
import { refuse } from './refusal';

/** What is published with a `client_id`, and where it is kept. */
const TABLES = [
  ['voice', 'voice_posts'],
  ['moment', 'moments'],
  ['story', 'stories'],
  ['comment_voice', "(SELECT * FROM comments WHERE kind = 'voice')"],
  ['comment_moment', "(SELECT * FROM comments WHERE kind = 'moment')"],
  ['comment_story', 'story_comments'],
  ['note', 'notes'],
] as const satisfies [ReportedKind, string][];

/**
 * What people gave up without knowing whether it had arrived, and their notes, playlists and highlights that are no more:
 * a request that comes late doesn't make them again.
 */
export const takenBack: Family = {
  steps: [
    {
      name: 'what was taken back',
      sql: `
        CREATE TABLE taken_back (
          author_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
          client_id TEXT NOT NULL,
          PRIMARY KEY (author_id, client_id)
        ) WITHOUT ROWID;
      `,
    },
  ],
  routes(core) {
    const { route, db, content } = core;
    route('/posts/take_back', ({ me, body }) => {
      const id = check.id(body.client_id, 'The id');
      refuseLate(core, me.id, id);
      for (const sent of sentAs(me.id, id)) content.of(sent.kind)?.remove(sent.id);
      const message = sentBefore(db, me.id, id);
      if (message && !isService(message.kind)) content.of('chat')?.remove(message.id);
    });

    route('/posts/sent', ({ me, body }) => ({
      sent: sentAs(me.id, check.id(body.client_id, 'The id'))[0] ?? null,
    }));

    const sentAs = (author: string, clientId: string) =>
      TABLES.flatMap(([kind, table]) =>
        db
          .all<{ id: string }>(
            `SELECT id FROM ${table} WHERE author_id = ? AND client_id = ?`,
            author,
            clientId,
          )
          .map(({ id }) => ({ kind, id })),
      );
  },
};

/** From now on a request to make this is refused. */
export function refuseLate({ db }: Core, author: string, clientId: string | null): void {
  if (clientId) db.run('INSERT OR IGNORE INTO taken_back VALUES (?, ?)', author, clientId);
}

/** A request to make something may arrive after the one that takes it back or deletes it: then it is refused. */
export function refuseTakenBack({ db }: Core, author: string, clientId: string | null): void {
  const sql = 'SELECT 1 FROM taken_back WHERE author_id = ? AND client_id = ?';
  if (clientId && db.get(sql, author, clientId)) refuse(410, 'You took that back');
}
