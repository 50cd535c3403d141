import type { SessionUser } from '#/contract/auth';
import * as kv from '#/platform/kv';
import { dropToken, getToken, putToken, stripToken } from './tokenStore';

/** The signed-in account. In storage `token` is blank: tokens live in secure storage by user id. */
export interface Session {
  token: string;
  user: SessionUser;
}
export type SavedAccount = Session;

const SESSION_KEY = 'morvex.session';
const ACCOUNTS_KEY = 'morvex.accounts';
const MAX_ACCOUNTS = 8;

export async function loadSession(): Promise<Session | null> {
  try {
    const text = await kv.get(SESSION_KEY);
    if (!text) return null;
    const stored = JSON.parse(text) as Session | null;
    const session = await joinToken(stored);
    if (session && stored?.token) await kv.set(SESSION_KEY, JSON.stringify(stripToken(session)));
    return session;
  } catch {
    return null;
  }
}

export async function saveSession(session: Session): Promise<void> {
  const userId = session.user?.user_id;
  try {
    if (session.token && userId) await putToken(userId, session.token);
    await kv.set(SESSION_KEY, JSON.stringify(stripToken(session)));
    if (userId) await addAccount(session);
  } catch {
    // The session in memory stays good for this run.
  }
}

export async function clearSession(): Promise<void> {
  await kv.remove(SESSION_KEY).catch(() => undefined);
}

export function loadAccounts(): Promise<SavedAccount[]> {
  return inTurn(readAccounts);
}

export function addAccount(session: Session): Promise<SavedAccount[]> {
  return inTurn(async () => {
    try {
      const known = await readAccounts();
      if (session.token) await putToken(session.user.user_id, session.token);
      const others = known.filter((entry) => entry.user.user_id !== session.user.user_id);
      const list = [session, ...others].slice(0, MAX_ACCOUNTS);
      await writeAccounts(list);
      return list;
    } catch {
      return [session];
    }
  });
}

export function removeAccount(userId: string): Promise<SavedAccount[]> {
  return inTurn(async () => {
    try {
      const kept = (await readAccounts()).filter((entry) => entry.user.user_id !== userId);
      await dropToken(userId);
      await writeAccounts(kept);
      return kept;
    } catch {
      return [];
    }
  });
}

async function readAccounts(): Promise<SavedAccount[]> {
  try {
    const text = await kv.get(ACCOUNTS_KEY);
    const stored: unknown = text ? JSON.parse(text) : [];
    if (!Array.isArray(stored)) return [];
    const entries = (stored as (SavedAccount | null)[]).filter((entry) => entry?.user);
    const kept = (await Promise.all(entries.map(joinToken))).filter((entry) => entry !== null);
    if (entries.some((entry) => entry?.token)) await writeAccounts(kept);
    return kept;
  } catch {
    return [];
  }
}

/** Whoever reads the list may write it back changed, so they take turns. */
let lastChange: Promise<unknown> = Promise.resolve();
function inTurn<T>(change: () => Promise<T>): Promise<T> {
  const result = lastChange.then(change);
  lastChange = result;
  return result;
}

async function joinToken(record: Session | null | undefined): Promise<Session | null> {
  if (!record?.user) return null;
  if (record.token) {
    await putToken(record.user.user_id, record.token);
    return record;
  }
  const token = await getToken(record.user.user_id);
  return token ? { ...record, token } : null;
}

async function writeAccounts(list: SavedAccount[]): Promise<void> {
  await kv.set(ACCOUNTS_KEY, JSON.stringify(list.map(stripToken)));
}
