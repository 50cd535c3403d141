import type { SessionUser } from '#/contract/auth';
import { keepText } from '#/lib/keepText';
import { createQueue } from '#/lib/queue';
import { createBus } from '#/lib/store';
import * as kv from '#/platform/kv';
import { dropToken, getToken, putToken, readToken, stripToken } from './tokenStore';

/** The signed-in account. In storage `token` is blank: tokens live in secure storage by user id. */
export interface Session {
  token: string;
  user: SessionUser;
}
export type SavedAccount = Session;

const SESSION_KEY = 'morvex.session';
const ACCOUNTS_KEY = 'morvex.accounts';
const MAX_ACCOUNTS = 8;

/** The list is full: an account has left it, and so the phone. */
export const pushedOff = createBus<[account: SavedAccount]>();

export function loadSession(): Promise<Session | null> {
  return inTurn(async () => {
    const text = await kv.get(SESSION_KEY);
    if (!text) return null;
    const stored = JSON.parse(text) as Session | null;
    const session = await joinToken(stored);
    if (session && stored?.token) await keepText(SESSION_KEY, JSON.stringify(stripToken(session)));
    return session?.token ? session : null;
  }, null);
}

/** Whether there is a stored session, also while its token can't be read. */
export function isSessionStored(): Promise<boolean> {
  return inTurn(async () => (await kv.get(SESSION_KEY)) !== null, true);
}

/** When it can't be stored, the session in memory stays good for this run. */
export function saveSession(session: Session): Promise<void> {
  return inTurn(async () => {
    const userId = session.user?.user_id;
    if (session.token && userId) await putToken(userId, session.token);
    await keepText(SESSION_KEY, JSON.stringify(stripToken(session)));
    if (userId) await putFirst(session);
  }, undefined);
}

/** Forgets a session that has ended. What another tab has stored since stays. */
export function clearSession(ended: Session): Promise<void> {
  return inTurn(async () => {
    const stored = parse(await kv.get(SESSION_KEY)) as Session | null;
    if (!stored?.user || (await isSame(stored, ended))) await kv.remove(SESSION_KEY);
  }, undefined);
}

export function loadAccounts(): Promise<SavedAccount[]> {
  return inTurn(async () => withToken(await readAccounts()), []);
}

/** Takes all accounts off the phone, also those whose tokens can't be read just now, and answers the others. */
export function takeAccounts(): Promise<SavedAccount[]> {
  return inTurn(async () => {
    const known = await readAccounts();
    await writeAccounts([]);
    await Promise.all(known.map(({ user }) => dropToken(user.user_id)));
    return withToken(known);
  }, []);
}

export function addAccount(session: Session): Promise<SavedAccount[]> {
  return inTurn(async () => {
    await putToken(session.user.user_id, session.token);
    return withToken(await putFirst(session));
  }, [session]);
}

/** Brings an account's record up to date where it stands on the list, and answers all of them. */
export function renewAccount(userId: string, changes: Partial<SessionUser>): Promise<SavedAccount[]> {
  return inTurn(async () => {
    const known = await readAccounts();
    const list = known.map((entry) =>
      entry.user.user_id === userId ? { ...entry, user: { ...entry.user, ...changes } } : entry,
    );
    await writeAccounts(list);
    return withToken(list);
  }, []);
}

/** Takes an account off the phone, unless another tab has signed in to it anew. */
export function removeAccount(ended: Session): Promise<SavedAccount[]> {
  return inTurn(async () => {
    const known = await readAccounts();
    const userId = ended.user.user_id;
    if (!(await isSame({ token: '', user: ended.user }, ended))) return withToken(known);
    const kept = known.filter((entry) => entry.user.user_id !== userId);
    await dropToken(userId);
    await writeAccounts(kept);
    return withToken(kept);
  }, []);
}

/**
 * Whatever touches the stored records waits for what was asked before: a session that is saved while its
 * account signs out must not come back. None of it fails; `otherwise` is the answer then.
 */
const queue = createQueue();
const inTurn = <T>(work: () => Promise<T>, otherwise: T): Promise<T> => queue(work).catch(() => otherwise);

/** Puts an account first on the list. Its token must be stored already. */
async function putFirst(session: Session): Promise<SavedAccount[]> {
  const known = await readAccounts();
  const others = known.filter((entry) => entry.user.user_id !== session.user.user_id);
  const list = [session, ...others].slice(0, MAX_ACCOUNTS);
  await writeAccounts(list);
  for (const gone of others.slice(MAX_ACCOUNTS - 1)) {
    if (gone.token) pushedOff.emit(gone);
    await dropToken(gone.user.user_id);
  }
  return list;
}

/** Also answers accounts whose token can't be read just now: they stay on the list, and aren't shown. */
async function readAccounts(): Promise<SavedAccount[]> {
  const stored = parse(await kv.get(ACCOUNTS_KEY));
  if (!Array.isArray(stored)) return [];
  const entries = (stored as (SavedAccount | null)[]).filter((entry) => entry?.user);
  const kept = (await Promise.all(entries.map(joinToken))).filter((entry) => entry !== null);
  if (entries.some((entry) => entry?.token)) await writeAccounts(kept);
  return kept;
}

const withToken = (accounts: SavedAccount[]) => accounts.filter(({ token }) => token);

/** Whether the session that is stored for an account is the one that has ended. */
async function isSame(stored: Session, ended: Session): Promise<boolean> {
  if (stored.user.user_id !== ended.user.user_id) return false;
  const token = stored.token || (await getToken(stored.user.user_id));
  return !token || token === ended.token;
}

async function joinToken(record: Session | null | undefined): Promise<Session | null> {
  if (!record?.user) return null;
  if (record.token) {
    await putToken(record.user.user_id, record.token);
    return record;
  }
  try {
    const token = await readToken(record.user.user_id);
    return token ? { ...record, token } : null;
  } catch {
    return { ...record, token: '' };
  }
}

async function writeAccounts(list: SavedAccount[]): Promise<void> {
  await keepText(ACCOUNTS_KEY, JSON.stringify(list.map(stripToken)));
}

function parse(text: string | null): unknown {
  try {
    return JSON.parse(text ?? 'null');
  } catch {
    return null;
  }
}
