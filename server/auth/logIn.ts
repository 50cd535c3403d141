import type { TwoFactorMethod } from '#/contract/auth';
import * as check from '../check';
import type { Core } from '../core';
import { refuse } from '../refusal';
import type { Account } from '../sessions';
import { sessionUser } from './account';
import { emailIn, maskEmail, maskPhone, phoneIn } from './address';
import { isPassword } from './hash';

const METHODS = ['email', 'sms', 'totp'] as const;

export function logIn({ openRoute, slowOpenRoute, db, limits, people, proofs, sessions }: Core): void {
  slowOpenRoute(
    '/auth/login',
    async ({ body, network, signal }) => {
      const typed = check.text(body.identifier, 'Your username or email').trim().toLowerCase();
      // The app shows usernames with an @ before them, so people type it, too.
      const identifier = typed.replace(/^@/, '');
      const password = check.text(body.password, 'Your password', { most: 1000 });
      const account = await whose(identifier, password, network, signal);

      return db.write(() => {
        const methods = methodsOf(account);
        if (methods.length === 0) return signIn(account);
        // The client shows the field for the code at once when there is no choice to make.
        const [only] = methods;
        if (methods.length === 1 && only !== undefined && only !== 'totp') sendCode(account, only);
        return {
          twofa_required: true as const,
          pending: proofs.newTicket('log-in', account.id),
          methods,
          ...hints(account),
        };
      });
    },
    { isForAnswer: true },
  );

  openRoute('/auth/login/2fa/choose', ({ body }) => sendAgain(body.pending, body.method));
  openRoute('/auth/login/2fa/resend', ({ body }) => sendAgain(body.pending, body.method));

  openRoute('/auth/login/2fa', ({ body, network }) => {
    const account = pendingAccount(body.pending);
    const method = chosenMethod(account, body.method);
    const code = check.text(body.code, 'The code');
    if (method === 'totp') {
      proofs.checkTotp(account.id, account.totp_secret!, code, network);
    } else {
      proofs.checkCode(
        { purpose: 'log-in', owner: account.id, address: addressOf(account, method) },
        code,
        network,
      );
    }
    proofs.dropTicket(String(body.pending));
    return signIn(account);
  });

  /** The account that is meant, once the password has proven it. */
  async function whose(
    identifier: string,
    password: string,
    network: string,
    signal: AbortSignal,
  ): Promise<Account> {
    const found = find(identifier);
    for (const known of found.length > 0 ? found : [undefined]) {
      // Guesses count by account, whether its username, email or phone number was typed.
      const secret = `password ${known?.id ?? identifier}`;
      limits.guess(secret, network);
      const isRight = await isPassword(password, known?.password, network, signal);
      // As it is now: it may have been deleted or suspended, or have another password since.
      const account = known && people.byId(known.id);
      if (!account || !isRight || account.password !== known.password) continue;
      refuseSuspended(account);
      limits.guessed(secret, network);
      return account;
    }
    return refuse(400, 'That username or password is wrong');
  }

  /**
   * Whoever signed up by phone and has forgotten their username has nothing else to type. Somebody else may have that
   * number as an old username, and comes after them: the password tells the two apart.
   */
  function find(identifier: string): Account[] {
    const email = emailIn(identifier);
    if (email) return db.all<Account>('SELECT * FROM accounts WHERE email = ?', email);
    return db.all<Account>(
      'SELECT * FROM accounts WHERE username = :identifier OR phone = :phone ORDER BY phone IS :phone DESC',
      { identifier, phone: phoneIn(identifier) },
    );
  }

  function signIn(account: Account) {
    return { token: sessions.open(account.id), user: sessionUser(account) };
  }

  function sendAgain(pending: unknown, value: unknown) {
    const account = pendingAccount(pending);
    const method = chosenMethod(account, value);
    if (method === 'totp') refuse(400, 'Your authenticator app shows the code');
    sendCode(account, method);
    return hints(account);
  }

  function pendingAccount(pending: unknown): Account {
    const id = proofs.readTicket('log-in', check.text(pending, 'The log-in'));
    const account = id === null ? undefined : people.byId(id);
    if (!account) refuse(400, 'That took too long. Enter your password again.');
    refuseSuspended(account);
    return account;
  }

  function sendCode(account: Account, method: 'email' | 'sms') {
    proofs.sendCode({ purpose: 'log-in', owner: account.id, address: addressOf(account, method) });
  }
}

function refuseSuspended(account: Account): void {
  if (account.suspended_reason !== null) refuse(403, 'This account has been suspended.');
}

function methodsOf(account: Account): TwoFactorMethod[] {
  const isOn = {
    email: account.twofa_email !== null,
    sms: account.twofa_phone !== null,
    totp: account.totp_secret !== null,
  };
  return METHODS.filter((method) => isOn[method]);
}

function chosenMethod(account: Account, value: unknown): TwoFactorMethod {
  const method = check.oneOf(value, METHODS, 'That way to confirm');
  if (!methodsOf(account).includes(method)) refuse(400, 'That way to confirm is switched off');
  return method;
}

function addressOf(account: Account, method: 'email' | 'sms'): string {
  return (method === 'email' ? account.twofa_email : account.twofa_phone) ?? '';
}

function hints({ twofa_email: email, twofa_phone: phone }: Account) {
  return { email: email && maskEmail(email), phone: phone && maskPhone(phone) };
}
