import * as check from '../check';
import type { Core } from '../core';
import { refuse } from '../refusal';
import type { Account } from '../sessions';
import { sessionUser } from './account';
import { readEmail } from './address';

/** Somebody who has an email already proves it by a code first, then the new one. */
export function emailChange({ route, db, people, proofs }: Core): void {
  route('/auth/email/change/verify/start', ({ me }) => {
    const email = currentEmail(me);
    proofs.sendCode({ purpose: 'old email', owner: me.id, address: email });
    return { email };
  });

  route('/auth/email/change/verify/complete', ({ me, body, network }) => {
    const email = currentEmail(me);
    const code = check.text(body.code, 'The code');
    proofs.checkCode({ purpose: 'old email', owner: me.id, address: email }, code, network);
    return { ticket: proofs.newTicket('old email', email) };
  });

  route('/auth/email/change/start', ({ me, body }) => {
    refuseWithoutProof(me, body.ticket);
    const email = unusedEmail(body.email);
    proofs.sendCode({ purpose: 'new email', owner: me.id, address: email });
    return { email };
  });

  route('/auth/email/change/complete', ({ me, body, network }) => {
    refuseWithoutProof(me, body.ticket);
    const email = unusedEmail(body.email);
    proofs.checkCode(
      { purpose: 'new email', owner: me.id, address: email },
      check.text(body.code, 'The code'),
      network,
    );
    db.run('UPDATE accounts SET email = ? WHERE id = ?', email, me.id);
    if (typeof body.ticket === 'string') proofs.dropTicket(body.ticket);
    return { user: sessionUser(people.byId(me.id)!) };
  });

  function refuseWithoutProof(me: Account, ticket: unknown): void {
    if (me.email === null) return;
    if (typeof ticket === 'string' && proofs.readTicket('old email', ticket) === me.email) return;
    refuse(403, 'Confirm your current email first');
  }

  function unusedEmail(value: unknown): string {
    const email = readEmail(check.text(value, 'Your new email'));
    if (db.get('SELECT 1 FROM accounts WHERE email = ?', email)) refuse(409, 'That email is in use already');
    return email;
  }
}

function currentEmail(me: Account): string {
  return me.email ?? refuse(409, 'Your account has no email yet');
}
