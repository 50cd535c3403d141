import * as check from '../check';
import type { Core } from '../core';
import { refuse } from '../refusal';
import type { Account } from '../sessions';
import { newPassword } from './account';
import { emailIn, phoneIn } from './address';
import { hashPassword, isPassword } from './hash';

/**
 * Changing a password ends no session: the phone that does it stays signed in. When a reply was lost, the phone asks
 * for the same change once more, which is no fault.
 */
export function passwords({ openRoute, slowOpenRoute, slowRoute, db, limits, people, proofs }: Core): void {
  // The answers are the same whether or not there is such an account.
  openRoute('/auth/forgot/start', ({ body, network }) => {
    const address = readAddress(body.identifier);
    const isKnown = find(address) !== undefined;
    proofs.sendCode({ purpose: 'reset', owner: address, address }, { isKnown, network });
  });

  openRoute('/auth/forgot/verify', ({ body, network }) => {
    const address = readAddress(body.identifier);
    proofs.checkCode(
      { purpose: 'reset', owner: address, address },
      check.text(body.code, 'The code'),
      network,
    );
    return { ticket: proofs.newTicket('reset', address) };
  });

  slowOpenRoute('/auth/forgot/complete', async ({ body, network }) => {
    const ticket = check.text(body.ticket, 'The proof that it is you');
    const next = newPassword(body.new_password);
    const done = proofs.readTicket('reset done', ticket);
    if (done !== null && (await isPassword(next, find(done)?.password, network))) return {};
    const owner = () =>
      find(proofs.readTicket('reset', ticket) ?? '')?.id ?? refuse(400, 'Confirm with a new code first');
    owner();
    const password = await hashPassword(next, network);
    db.write(() => {
      const id = owner();
      db.run('UPDATE accounts SET password = ? WHERE id = ?', password, id);
      proofs.spendTicket(ticket, 'reset done');
      // Whoever forgot the old one may have been locked out for trying others.
      limits.guessed(`password ${id}`, network);
    });
    return {};
  });

  slowRoute('/auth/change_password', async ({ me, body, network }) => {
    const current = check.text(body.current_password, 'Your current password', { most: 1000 });
    const next = newPassword(body.new_password);
    const secret = `password ${me.id}`;
    limits.guess(secret, network);
    if (!(await isPassword(current, me.password, network))) {
      if (await isPassword(next, me.password, network)) return {};
      refuseWrong();
    }
    limits.guessed(secret, network);
    const password = await hashPassword(next, network);
    const swap = 'UPDATE accounts SET password = ? WHERE id = ? AND password = ?';
    const isChanged = db.run(swap, password, me.id, me.password) > 0;
    // Another change was quicker. It may have been this very one, sent twice.
    if (!isChanged && !(await isPassword(next, people.byId(me.id)?.password, network))) refuseWrong();
    return {};
  });

  function find(address: string): Account | undefined {
    return db.get<Account>('SELECT * FROM accounts WHERE email = :address OR phone = :address', { address });
  }
}

function refuseWrong(): never {
  return refuse(400, 'Your current password is wrong');
}

function readAddress(value: unknown): string {
  const text = check.text(value, 'Your phone number or email');
  return (
    phoneIn(text) ?? emailIn(text) ?? refuse(400, 'Enter a 10-digit Indian mobile number or an email address')
  );
}
