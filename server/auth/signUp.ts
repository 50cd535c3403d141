import type { Gets } from '#/contract/gets';
import * as check from '../check';
import type { Core } from '../core';
import { newId, newInviteCode, now } from '../ids';
import { refuse } from '../refusal';
import { isTaken, isUsername, newPassword, newUsername, sessionUser } from './account';
import { emailIn, phoneIn } from './address';
import type { Account } from '../sessions';
import { hashPassword, isPassword } from './hash';

/** A name is there first, then a proven address, then the account. */
export function signUp({ fastify, openRoute, slowOpenRoute, db, people, proofs, sessions }: Core): void {
  fastify.get<{ Querystring: { u?: unknown } }>(
    '/auth/username_available',
    (request): Gets['/auth/username_available']['reply'] => {
      const username = String(request.query.u ?? '')
        .trim()
        .toLowerCase();
      return { available: isUsername(username) && !isTaken(db, username) };
    },
  );

  openRoute('/auth/register/start', ({ body, network }) => {
    const target = unusedTarget(body.target);
    proofs.sendCode({ purpose: 'sign-up', owner: target, address: target }, { network });
  });

  openRoute('/auth/register/verify', ({ body, network }) => {
    const target = unusedTarget(body.target);
    const code = check.text(body.code, 'The code');
    proofs.checkCode({ purpose: 'sign-up', owner: target, address: target }, code, network);
    return { ticket: proofs.newTicket('sign-up', target) };
  });

  slowOpenRoute('/auth/register/complete', async ({ body, network }) => {
    const ticket = check.text(body.ticket, 'The proof of your address');
    const known = await madeBefore(ticket, body.username, body.password, network);
    if (known) return db.write(() => ({ token: sessions.open(known.id), user: sessionUser(known) }));
    const named = () => ({
      target: unusedTarget(proofs.readTicket('sign-up', ticket) ?? refuse(400, 'Confirm your address again')),
      username: newUsername(db, body.username),
      invitedBy: inviter(body.invite_code),
    });
    named();
    const name = check.name(body.name, 'Your name', { most: 40 });
    const birthDate = readBirthDate(body.birth_year, body.birth_month, body.birth_day);
    const password = await hashPassword(newPassword(body.password), network);

    // The ticket stays, so that a phone that never got the reply can ask again.
    return db.write(() => {
      // Somebody else may have taken the name or the address since.
      const { target, username, invitedBy } = named();
      const id = newId();
      db.insert('accounts', {
        id,
        username,
        name,
        password,
        email: emailIn(target),
        phone: phoneIn(target),
        birth_date: birthDate,
        created_at: now(),
        invite_code: newInviteCode(),
        invited_by: invitedBy,
      });
      return { token: sessions.open(id), user: sessionUser(people.byId(id)!) };
    });
  });

  /** The account that this very proof, name and password have made already. */
  async function madeBefore(ticket: string, username: unknown, password: unknown, network: string) {
    const target = proofs.readTicket('sign-up', ticket);
    const name = typeof username === 'string' ? username.trim().toLowerCase() : '';
    const account = db.get<Account>(
      'SELECT * FROM accounts WHERE username = :name AND (phone = :target OR email = :target)',
      { name, target },
    );
    const isSame =
      account && typeof password === 'string' && (await isPassword(password, account.password, network));
    return isSame && people.byId(account.id)?.password === account.password ? account : null;
  }

  function unusedTarget(value: unknown): string {
    const text = check.text(value, 'Your phone number or email');
    const target = phoneIn(text) ?? emailIn(text);
    if (!target) refuse(400, 'Enter a 10-digit Indian mobile number or an email address');
    if (db.get('SELECT 1 FROM accounts WHERE phone = :target OR email = :target', { target })) {
      refuse(409, 'There is an account with that already. Log in instead.');
    }
    return target;
  }

  function inviter(value: unknown): string | null {
    const code = check.optionalText(value, 'The referral code')?.trim().toUpperCase();
    if (!code) return null;
    const found = db.get<{ id: string }>('SELECT id FROM accounts WHERE invite_code = ?', code);
    return found?.id ?? refuse(400, "That referral code doesn't exist");
  }
}

/** The date as "YYYY-MM-DD", of somebody who may have an account. */
export function readBirthDate(year: unknown, month: unknown, day: unknown, time = Date.now()): string {
  const parts = [year, month, day].map((part) => (typeof part === 'number' ? part : NaN));
  const [y = NaN, m = NaN, d = NaN] = parts;
  const date = new Date(Date.UTC(y, m - 1, d));
  const isReal = date.getUTCFullYear() === y && date.getUTCMonth() === m - 1 && date.getUTCDate() === d;
  if (!isReal) refuse(400, "That's not a real date.");
  // The phone judges by its own day, and somewhere on earth the day is up to 14 hours ahead.
  const today = new Date(time + 14 * 3_600_000);
  const hadBirthday = today.getUTCMonth() * 32 + today.getUTCDate() >= (m - 1) * 32 + d;
  const age = today.getUTCFullYear() - y - (hadBirthday ? 0 : 1);
  if (age < 13) refuse(400, 'You need to be at least 13 to use Kivo.');
  if (age > 120) refuse(400, 'Check that date.');
  return date.toISOString().slice(0, 10);
}
