import * as check from '../check';
import type { Core } from '../core';
import { now } from '../ids';
import { refuse } from '../refusal';
import { beyondShare } from './share';
import { toTicket, type TicketRow } from './support';

const INBOX_MOST = 500;

export function supportInbox({ route, db, people }: Core): void {
  route('/admin/support/list', ({ body }) => {
    const box = check.oneOf(body.box, ['pending', 'sent'], 'The box');
    const rows = db.all<TicketRow>(
      `SELECT * FROM support_tickets WHERE status = ? AND is_removed = 0
       ORDER BY ${beyondShare('account_id', 'created_at')}, coalesce(replied_at, created_at) DESC
       LIMIT ${INBOX_MOST}`,
      box,
    );
    return {
      tickets: rows.map((row) => ({
        ...toTicket(row),
        user: { username: people.summary(row.account_id).username },
      })),
    };
  });

  route('/admin/support/reply', ({ body }) => {
    const id = check.id(body.id, 'The message');
    const text = check.text(body.text, 'Your reply', { most: 4000 }).trim();
    const ticket = db.get<TicketRow>('SELECT * FROM support_tickets WHERE id = ? AND is_removed = 0', id);
    if (!ticket) refuse(404, "That message isn't there any more");
    if (ticket.status === 'sent' && ticket.reply === text) return;
    if (ticket.status === 'sent') refuse(409, 'That message was answered already');
    db.run(
      "UPDATE support_tickets SET status = 'sent', reply = ?, replied_at = ? WHERE id = ?",
      text,
      now(),
      ticket.id,
    );
    people.notify({
      to: ticket.account_id,
      actor: null,
      kind: 'support_reply',
      text: 'We answered your message. Read it in Settings, under “Report a problem”.',
    });
  });

  // Only the team's list loses it: its author keeps the message and the answer.
  route('/admin/support/delete', ({ body }) => {
    db.run('UPDATE support_tickets SET is_removed = 1 WHERE id = ?', check.id(body.id, 'The message'));
  });
}
