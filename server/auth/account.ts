import type { SessionUser } from '#/contract/auth';
import * as check from '../check';
import type { Db } from '../db';
import { refuse } from '../refusal';
import { timeOutOf, type Account } from '../sessions';
import { phoneIn } from './address';

/** Whoever bore one of these could speak for the app. Names in use stay. */
const RESERVED = new Set(['kivo', 'admin', 'support', 'help', 'moderator', 'official']);

/** The account as its own phone keeps it. */
export function sessionUser(account: Account): SessionUser {
  return {
    user_id: account.id,
    username: account.username,
    name: account.name,
    avatar_kind: account.avatar_kind,
    avatar_ref: account.avatar_ref,
    ring: account.ring,
    email: account.email,
    has_phone: account.phone !== null,
    is_admin: account.is_admin === 1,
    restriction: timeOutOf(account),
    email_2fa_enabled: account.twofa_email !== null,
    sms_2fa_enabled: account.twofa_phone !== null,
    totp_enabled: account.totp_secret !== null,
  };
}

export function newPassword(value: unknown): string {
  const password = check.text(value, 'Your new password', { most: 1000 });
  return password.length >= 8 ? password : refuse(400, 'Use at least 8 characters for your password');
}

export function newUsername(db: Db, value: unknown): string {
  const username = check.text(value, 'Your username').trim().toLowerCase();
  if (!isUsername(username)) {
    refuse(400, 'A username has 3 to 30 lowercase letters, numbers, dots and underscores');
  }
  if (isTaken(db, username)) refuse(409, 'That username is taken');
  return username;
}

export function isUsername(text: string): boolean {
  return /^[a-z0-9._]{3,30}$/.test(text);
}

/** A phone number belongs to whoever has that phone, and signs in with it. */
export function isTaken(db: Db, username: string): boolean {
  return (
    RESERVED.has(username) ||
    phoneIn(username) !== null ||
    db.get('SELECT 1 FROM accounts WHERE username = ?', username) !== undefined
  );
}
