import { createHmac, timingSafeEqual } from 'node:crypto';
import type { Db } from '../db';
import { digest, newCode, newSecret, now } from '../ids';
import type { Limits } from '../limits';
import type { Outbox } from '../outbox';
import { refuse } from '../refusal';

/** What a code is for. A code for one thing proves nothing for another. */
export type Purpose =
  | 'sign-up'
  | 'log-in'
  | 'reset'
  | 'reset done'
  | 'email 2fa on'
  | 'email 2fa off'
  | 'sms 2fa on'
  | 'sms 2fa off'
  | 'old email'
  | 'new email'
  | 'deletion';

interface Proof {
  purpose: Purpose;
  /** The account, address or half-finished log-in that the code belongs to. */
  owner: string;
  address: string;
}

interface Sending {
  isKnown?: boolean;
  network?: string;
}

export type Proofs = ReturnType<typeof createProofs>;

const LIFE_SECONDS = 600;
const TRIES = 5;
const CODES_PER_LIFE = 10;
const WRONG_CODE = "That code isn't right";

/** Codes that prove an address, and tickets that prove a step was taken. Both are kept as digests. */
export function createProofs(db: Db, outbox: Outbox, limits: Limits) {
  const keptCode = (purpose: Purpose, owner: string) =>
    db.get<{ code: string }>(
      'SELECT code FROM codes WHERE purpose = ? AND owner = ? AND expires_at > ?',
      purpose,
      owner,
      now(),
    );

  return {
    /**
     * Sends a new code; the one before it is no longer good. Without `isKnown` nothing is sent, and yet everything
     * looks the same from outside. `network` is given where the caller isn't signed in.
     */
    sendCode({ purpose, owner, address }: Proof, { isKnown = true, network }: Sending = {}): void {
      const key = `codes ${purpose} ${owner}`;
      if (network === undefined) limits.count(key, CODES_PER_LIFE, LIFE_SECONDS);
      else {
        limits.count(`${key} ${network}`, CODES_PER_LIFE, LIFE_SECONDS);
        let isFlooded = false;
        limits.count(key, CODES_PER_LIFE, LIFE_SECONDS, () => void (isFlooded = true));
        // Too many asked from everywhere: no more are sent, and the owner can use the newest one.
        if (isFlooded && keptCode(purpose, owner)) return;
      }
      const code = newCode();
      db.run('DELETE FROM codes WHERE expires_at < ?', now());
      db.run(
        'REPLACE INTO codes (purpose, owner, address, code, expires_at) VALUES (?, ?, ?, ?, ?)',
        purpose,
        owner,
        address,
        digest(purpose, owner, address, code),
        now() + LIFE_SECONDS,
      );
      if (isKnown) outbox.send(address, `${code} is your Kivo code. It is good for 10 minutes.`);
    },

    /** Spends the code, or refuses it. What others guess doesn't use up its owner's tries. */
    checkCode({ purpose, owner, address }: Proof, code: string, network: string): void {
      // New ones can be asked for without end, so it isn't enough that each code has few tries.
      const isReset = purpose === 'reset';
      if (isReset) limits.refuseWorn(`reset ${owner}`);
      const kept = keptCode(purpose, owner);
      if (!kept) refuse(400, 'That code is no longer good. Ask for a new one.');
      limits.count(`tries ${kept.code} ${network}`, TRIES, LIFE_SECONDS, () =>
        refuse(400, 'Too many wrong codes. Ask for a new one.'),
      );
      limits.guess(`code ${owner}`, network);
      if (kept.code !== digest(purpose, owner, address, code.trim())) {
        if (isReset) limits.guessedWrong(`reset ${owner}`);
        refuse(400, WRONG_CODE);
      }
      limits.guessed(`code ${owner}`, network);
      db.run('DELETE FROM codes WHERE purpose = ? AND owner = ?', purpose, owner);
    },

    /** The same with a code of an authenticator app. */
    checkTotp(owner: string, secret: Buffer, code: string, network: string): void {
      limits.guess(`code ${owner}`, network);
      if (!isTotp(secret, code)) refuse(400, WRONG_CODE);
      limits.guessed(`code ${owner}`, network);
    },

    /** A ticket is good once, for what it was made for. */
    newTicket(purpose: Purpose, subject: string): string {
      const ticket = newSecret();
      db.run('DELETE FROM tickets WHERE expires_at < ?', now());
      db.insert('tickets', { ticket: digest(ticket), purpose, subject, expires_at: now() + LIFE_SECONDS });
      return ticket;
    },

    /** Whom or what the ticket is about; null when it is no longer good. */
    readTicket(purpose: Purpose, ticket: string): string | null {
      const found = db.get<{ subject: string }>(
        'SELECT subject FROM tickets WHERE ticket = ? AND purpose = ? AND expires_at > ?',
        digest(ticket),
        purpose,
        now(),
      );
      return found?.subject ?? null;
    },

    /** From now on the ticket only serves to recognise a call that is repeated because its answer was lost. */
    spendTicket(ticket: string, as: Purpose): void {
      db.run('UPDATE tickets SET purpose = ? WHERE ticket = ?', as, digest(ticket));
    },

    dropTicket(ticket: string): void {
      db.run('DELETE FROM tickets WHERE ticket = ?', digest(ticket));
    },
  };
}

/** By RFC 6238, allowing for a clock that is half a minute off. */
function isTotp(secret: Buffer, code: string, seconds = now()): boolean {
  const typed = Buffer.from(code.trim().padEnd(6));
  return [-1, 0, 1].some((step) => {
    const right = Buffer.from(totp(secret, Math.floor(seconds / 30) + step));
    return right.length === typed.length && timingSafeEqual(right, typed);
  });
}

export function totp(secret: Buffer, counter: number): string {
  const moment = Buffer.alloc(8);
  moment.writeBigUInt64BE(BigInt(counter));
  const mac = createHmac('sha1', secret).update(moment).digest();
  const offset = mac[mac.length - 1]! & 15;
  return String((mac.readUInt32BE(offset) & 0x7fffffff) % 1_000_000).padStart(6, '0');
}
