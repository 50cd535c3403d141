import { serverAddress, sessionAddress } from '#/config';
import { createQueue } from '#/lib/queue';
import { createBus } from '#/lib/store';
import { ask } from '#/platform/ask';
import * as kv from '#/platform/kv';
import { dropSecret, getSecret, putSecret } from '#/tokenStore';

// The key that opens the account's media addresses: "<user id>.<opaque>".
const CURRENT = 'morvex.mediakey';
const BY_USER = 'morvex.mediakeys';
const SWITCH_WAIT_MS = 1_500;
/** Voices wait for the key: a request that hangs must not keep them silent. */
const ASK_MS = 8_000;

let held = '';
let lastToken = '';
/** Goes up when the account may have changed: a reply that was asked for before that is no longer for us. */
let turn = 0;
let askedWith = '';
const changed = createBus<[key: string]>();

/** Tells the new key when a refresh has changed it. */
export const onMediaKey = changed.on;

export function currentMediaKey(): string {
  return held;
}

/** The address of a picture, video or sound; null for an empty id. */
export function mediaUrl(mediaId: string): string;
export function mediaUrl(mediaId: string | null | undefined): string | null;
export function mediaUrl(mediaId: string | null | undefined): string | null {
  if (!mediaId) return null;
  return serverAddress(`/media/${mediaId}`) + (held && `?k=${encodeURIComponent(held)}`);
}

/** Asks the server for the key and answers the one in force afterwards. Without a token there is none. */
export async function refreshMediaKey(token?: string | null, userId?: string | null): Promise<string> {
  if ((token || '') !== askedWith) turn += 1;
  askedWith = token || '';
  const mine = turn;
  if (!token) {
    held = '';
    await storeCurrent('', mine);
    return '';
  }
  lastToken = token;
  await adoptStored(userId);
  const key = await askForKey(token);
  if (key && mine === turn && key !== held) {
    held = key;
    changed.emit(key);
    await storeCurrent(key, mine);
  }
  if (key && userId) await rememberFor(userId, key);
  return held;
}

/** Takes the stored key before a restored session shows its first screen: its media needn't wait for the server. */
export async function loadCachedMediaKey(userId?: string | null): Promise<string> {
  await adoptStored(userId);
  return held;
}

export async function primeMediaKey(userId: string): Promise<boolean> {
  const key = (await readKeys()).get(userId);
  if (!key || !belongsTo(key, userId)) return false;
  turn += 1;
  held = key;
  await storeCurrent(key, turn);
  return true;
}

/** Gets the key ready before another account is shown: at once if it is known, else after a short wait. */
export async function readyMediaKeyFor(
  token: string,
  userId: string,
  waitMs = SWITCH_WAIT_MS,
): Promise<boolean> {
  if (await primeMediaKey(userId)) return true;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const patience = new Promise<void>((resolve) => (timer = setTimeout(resolve, waitMs)));
  await Promise.race([refreshMediaKey(token, userId), patience]);
  clearTimeout(timer);
  return false;
}

/** Asks for the key again when a picture failed to load: it may have changed. */
export async function reloadMediaKey(): Promise<string> {
  return lastToken ? refreshMediaKey(lastToken) : '';
}

async function askForKey(token: string): Promise<string> {
  const abort = new AbortController();
  const tooLong = setTimeout(() => abort.abort(), ASK_MS);
  try {
    const headers = { 'Content-Type': 'application/json' };
    const request = { method: 'POST', headers, body: JSON.stringify({ token }) };
    const { text } = await ask(sessionAddress('/media/key', token), request, abort.signal);
    const { key } = JSON.parse(text) as { key?: unknown };
    return typeof key === 'string' ? key : '';
  } catch {
    return '';
  } finally {
    clearTimeout(tooLong);
  }
}

async function adoptStored(userId: string | null | undefined): Promise<void> {
  if (held) return;
  const mine = turn;
  const key = await readStored(CURRENT);
  if (key && !held && mine === turn && (!userId || belongsTo(key, userId))) held = key;
}

function belongsTo(key: string, userId: string): boolean {
  return key.startsWith(`${userId}.`);
}

/** Writes take turns, and one that has been overtaken is left out. */
const inTurn = createQueue();

function storeCurrent(key: string, mine: number): Promise<void> {
  return inTurn(async () => {
    if (mine !== turn) return;
    if (key) return putSecret(CURRENT, key);
    await dropSecret(CURRENT);
    await kv.remove(CURRENT).catch(() => undefined);
  });
}

function rememberFor(userId: string, key: string): Promise<void> {
  return inTurn(async () => {
    const keys = await readKeys();
    if (keys.get(userId) === key) return;
    await putSecret(BY_USER, JSON.stringify(Object.fromEntries(keys.set(userId, key))));
  });
}

async function readKeys(): Promise<Map<string, string>> {
  try {
    return new Map(Object.entries(JSON.parse(await readStored(BY_USER)) as Record<string, string>));
  } catch {
    return new Map();
  }
}

/** Old installs kept these values in the plain store. A copy found there is moved once. */
async function readStored(name: string): Promise<string> {
  const value = await getSecret(name);
  if (value) return value;
  const plain = await kv.get(name).catch(() => null);
  if (!plain) return '';
  await putSecret(name, plain);
  await kv.remove(name).catch(() => undefined);
  return plain;
}
