import type { SupportTicket } from '#/contract/reports';
import * as check from '../check';
import type { Family } from '../core';
import { newId, now } from '../ids';

/** A row of the table of support messages; `shots` is a JSON list of media ids. */
export interface TicketRow extends Omit<SupportTicket, 'shots'> {
  account_id: string;
  shots: string;
}

const SHOTS_MOST = 5;

export const support: Family = {
  steps: [
    {
      name: 'support',
      sql: `
        CREATE TABLE support_tickets (
          id TEXT PRIMARY KEY,
          account_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
          text TEXT NOT NULL,
          shots TEXT NOT NULL,
          status TEXT NOT NULL DEFAULT 'pending',
          reply TEXT NOT NULL DEFAULT '',
          replied_at REAL,
          created_at REAL NOT NULL
        );
        CREATE INDEX support_account ON support_tickets (account_id, created_at);
        CREATE INDEX support_status ON support_tickets (status, created_at);
      `,
    },
    {
      name: 'support: ids of their senders',
      sql: `
        ALTER TABLE support_tickets ADD COLUMN client_id TEXT;
        CREATE UNIQUE INDEX support_client ON support_tickets (account_id, client_id) WHERE client_id IS NOT NULL;
      `,
    },
    {
      name: 'support: removed from the inbox',
      sql: 'ALTER TABLE support_tickets ADD COLUMN is_removed INTEGER NOT NULL DEFAULT 0;',
    },
  ],
  routes({ route, db, media }) {
    route('/support/create', ({ me, body }) => {
      const text = check.text(body.text, 'Your message', { most: 4000 }).trim();
      const shots = check.list(body.shots, 'The screenshots', check.id, { most: SHOTS_MOST });
      for (const shot of shots) media.own(me.id, shot, 'image');
      const clientId = check.optionalId(body.client_id, 'The id of the message');
      // Sent once more because the reply was lost, perhaps with other words and screenshots by now: whoever has answered
      // or removed it meanwhile hasn't seen those.
      const again = db.get<TicketRow>(
        'SELECT * FROM support_tickets WHERE account_id = ? AND client_id = ?',
        me.id,
        clientId,
      );
      if (again) {
        const sent = { text, shots: JSON.stringify(shots) };
        if (sent.text === again.text && sent.shots === again.shots) return;
        db.run(
          "UPDATE support_tickets SET text = ?, shots = ?, status = 'pending', is_removed = 0 WHERE id = ?",
          sent.text,
          sent.shots,
          again.id,
        );
        return;
      }
      db.insert('support_tickets', {
        id: newId(),
        account_id: me.id,
        text,
        shots: JSON.stringify(shots),
        client_id: clientId,
        created_at: now(),
      });
    });

    route('/support/mine', ({ me }) => {
      const rows = db.all<TicketRow>(
        'SELECT * FROM support_tickets WHERE account_id = ? ORDER BY created_at DESC LIMIT 100',
        me.id,
      );
      return { tickets: rows.map(toTicket) };
    });
  },
};

export function toTicket({
  id,
  text,
  shots,
  status,
  reply,
  replied_at,
  created_at,
}: TicketRow): SupportTicket {
  return { id, text, shots: JSON.parse(shots) as string[], status, reply, replied_at, created_at };
}
