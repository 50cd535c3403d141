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

export function loadSession(): Promise<Session | null> {
  return inTurn(async () => {
    const text = await kv.get(SESSION_KEY);
    if (!text) return null;
    const stored = JSON.parse(text) as Session | null;
    const session = await joinToken(stored);
    if (session && stored?.token) await kv.set(SESSION_KEY, JSON.stringify(stripToken(session)));
    return session;
  }, null);
}

/** When it can't be stored, the session in memory stays good for this run. */
export function saveSession(session: Session): Promise<void> {
  return inTurn(async () => {
    const userId = session.user?.user_id;
    if (session.token && userId) await putToken(userId, session.token);
    await kv.set(SESSION_KEY, JSON.stringify(stripToken(session)));
    if (userId) await putFirst(session);
  }, undefined);
}

export function clearSession(): Promise<void> {
  return inTurn(() => kv.remove(SESSION_KEY), undefined);
}

export function loadAccounts(): Promise<SavedAccount[]> {
  return inTurn(readAccounts, []);
}

export function addAccount(session: Session): Promise<SavedAccount[]> {
  return inTurn(() => putFirst(session), [session]);
}

export function removeAccount(userId: string): Promise<SavedAccount[]> {
  return inTurn(async () => {
    const kept = (await readAccounts()).filter((entry) => entry.user.user_id !== userId);
    await dropToken(userId);
    await writeAccounts(kept);
    return kept;
  }, []);
}

/**
 * Whatever touches the stored records waits for what was asked before: a session that is saved while its
 * account signs out must not come back. None of it fails; `otherwise` is the answer then.
 */
let lastWork: Promise<unknown> = Promise.resolve();
function inTurn<T>(work: () => Promise<T>, otherwise: T): Promise<T> {
  const result = lastWork.then(work).catch(() => otherwise);
  lastWork = result;
  return result;
}

async function putFirst(session: Session): Promise<SavedAccount[]> {
  const known = await readAccounts();
  if (session.token) await putToken(session.user.user_id, session.token);
  const others = known.filter((entry) => entry.user.user_id !== session.user.user_id);
  const list = [session, ...others].slice(0, MAX_ACCOUNTS);
  await writeAccounts(list);
  return list;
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
