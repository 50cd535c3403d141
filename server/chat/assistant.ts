import * as check from '../check';
import type { Family } from '../core';
import { refuse } from '../refusal';

/** The assistant answers for people by the rules they have: `npm run manage -- rule` writes one. */
export const assistant: Family = {
  steps: [
    {
      name: 'assistant: rules',
      sql: `
        CREATE TABLE reply_rules (
          account_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
          -- lower case
          trigger TEXT NOT NULL,
          reply TEXT NOT NULL,
          PRIMARY KEY (account_id, trigger)
        ) WITHOUT ROWID;
      `,
    },
    {
      name: 'assistant: what was answered',
      sql: `
        CREATE TABLE auto_replies (
          account_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
          sender_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
          -- the time of the newest answered message
          sent_at REAL NOT NULL,
          PRIMARY KEY (account_id, sender_id)
        ) WITHOUT ROWID;
      `,
    },
  ],
  routes({ route, db, fastify, sessions }) {
    route('/pemmo/autoreply/list', ({ me }) => ({
      rules: db.all<{ trigger: string }>('SELECT trigger FROM reply_rules WHERE account_id = ?', me.id),
    }));

    route('/pemmo/autoreply/fire', ({ me, body }) => {
      const sender = check.id(body.sender_id, 'The sender');
      const trigger = check.text(body.trigger, 'The trigger').toLowerCase();
      const chat = db.get('SELECT 1 FROM thread_sides WHERE user_id = ? AND peer_id = ?', me.id, sender);
      if (!chat) refuse(403, 'You have no chat with that person');
      const rule = db.get<{ reply: string }>(
        'SELECT reply FROM reply_rules WHERE account_id = ? AND trigger = ?',
        me.id,
        trigger,
      );
      if (!rule) return { ok: false, reply: '' };
      // Several apps of the account ask for the same message.
      const isFirst = db.run(
        `INSERT INTO auto_replies (account_id, sender_id, sent_at) VALUES (?, ?, ?)
         ON CONFLICT DO UPDATE SET sent_at = excluded.sent_at WHERE excluded.sent_at > sent_at`,
        me.id,
        sender,
        check.number(body.sent_at, 'The time of the message'),
      );
      return isFirst === 1 ? { ok: true, reply: rule.reply } : { ok: false, reply: '' };
    });

    // Answers a stream of events. No assistant lives on this server, and it says so.
    fastify.post('/pemmo/chat/stream', (request, reply) => {
      sessions.caller((request.body as { token?: unknown } | null)?.token);
      const events = [
        { type: 'chunk', text: "The assistant isn't available on this server." },
        { type: 'done' },
      ];
      return reply
        .type('text/event-stream')
        .send(events.map((event) => `data: ${JSON.stringify(event)}\n\n`).join(''));
    });
  },
};
