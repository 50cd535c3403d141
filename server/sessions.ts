import type { Db } from './db';
import { digest, newId, newSecret, now } from './ids';
import { pageOf } from './pages';
import { refuse } from './refusal';

/** A row of the table of accounts. Flags are 0 or 1. */
export interface Account {
  id: string;
  username: string;
  name: string;
  password: string;
  email: string | null;
  phone: string | null;
  birth_date: string;
  created_at: number;
  last_seen: number | null;
  is_admin: number;
  bio: string;
  gender: string;
  avatar_kind: 'photo' | 'builtin' | null;
  avatar_ref: string | null;
  ring: string | null;
  intro_ref: string | null;
  intro_dur: number | null;
  is_private: number;
  suggestible: number;
  sensitivity: number;
  msg_requests: 'everyone' | 'none';
  group_add: 'everyone' | 'following';
  read_receipts: number;
  activity_status: number;
  twofa_email: string | null;
  twofa_phone: string | null;
  totp_secret: Buffer | null;
  suspended_reason: string | null;
  restricted_until: number | null;
  restricted_reason: string | null;
  invite_code: string;
  invited_by: string | null;
}

/** Who is calling, known from the session token alone. */
export interface Caller {
  me: Account;
  /** The id of the caller's session. */
  session: string;
  /** Which of the session's pages calls: what `pageOf` answers. */
  page: string;
}

export type Sessions = ReturnType<typeof createSessions>;

export const EXPIRED = 'Your session has expired. Log in again.';
/** A suspended account's app asks every few seconds. One that fell silent was closed, and starts signed out. */
const WALL_SECONDS = 60;

export function createSessions(db: Db) {
  return {
    /** Answers the token, which is kept nowhere on this side. */
    open(accountId: string): string {
      const token = newSecret();
      db.insert('sessions', { id: newId(), account_id: accountId, token: digest(token), created_at: now() });
      return token;
    },

    /** The id of the account. */
    ownerOf: (token: string): string | undefined =>
      db.get<{ id: string }>('SELECT account_id AS id FROM sessions WHERE token = ?', digest(token))?.id,

    /** Refuses an unknown token and a suspended account. `pageName`: what the page calls itself. */
    caller(token: unknown, pageName?: unknown): Caller {
      if (typeof token !== 'string' || token === '') refuse(401, EXPIRED);
      const found = db.get<Account & { session: string; walled_at: number | null }>(
        `SELECT accounts.*, sessions.id AS session, walled_at
         FROM sessions JOIN accounts ON accounts.id = account_id WHERE token = ?`,
        digest(token),
      );
      if (!found) refuse(401, EXPIRED);
      const { session, walled_at: walledAt, ...me } = found;
      if (me.suspended_reason !== null) wall(session, walledAt, me.suspended_reason);
      if (walledAt !== null) db.run('UPDATE sessions SET walled_at = NULL WHERE id = ?', session);
      return { me, session, page: pageOf(session, pageName) };
    },
  };

  function wall(session: string, walledAt: number | null, reason: string): never {
    if (walledAt !== null && now() - walledAt > WALL_SECONDS) {
      db.run('DELETE FROM sessions WHERE id = ?', session);
      refuse(401, EXPIRED);
    }
    db.run('UPDATE sessions SET walled_at = ? WHERE id = ?', now(), session);
    return refuse(403, `SUSPENDED|${reason}`);
  }
}

/** The running time-out, if there is one; `until` is a whole Unix second. */
export function timeOutOf(account: Account): { until: number; reason: string } | null {
  const { restricted_until: until, restricted_reason: reason } = account;
  return until !== null && until > now() ? { until, reason: reason ?? '' } : null;
}

export function refuseInTimeout(me: Account): void {
  const timeOut = timeOutOf(me);
  if (timeOut) refuse(403, `RESTRICTED|${timeOut.until}|${timeOut.reason}`);
}
