import type { ChatGroup, DmMessage, GroupMember, MediaSecret } from '#/contract/chat';
import type { DmEvent } from '#/contract/events';
import type { UserSummary } from '#/contract/user';
import { seedKnownMessages } from '#/crypto/tables';
import { onActivity } from '#/platform/appState';
import * as kv from '#/platform/kv';
import { watchOtherTabs } from '#/platform/otherTabs';
import { getSecret, putSecret } from '#/tokenStore';
import { accountTag } from '../accountTag';
import { askedNow } from '../asked';
import { CACHE_KEYS } from '../cacheKeys';
import { createQueue } from '../queue';
import { isOver } from '../sessionEnd';
import { withoutMediaSecrets } from '../withoutMediaSecrets';

/** A message as a screen showed it. */
export interface CachedRow extends DmMessage {
  /** The server's id, when the row was first shown under an id of its own. */
  server_id?: string | null;
  justArrived?: boolean;
}

/** What a conversation looked like last, painted until the server has answered. */
export interface ThreadCacheEntry {
  /** Oldest first. */
  msgs?: CachedRow[];
  /** When something was last put here, in ms. */
  at: number;
  /** The newest message by then, by the server's clock. */
  newest?: number;

  theme?: string;
  font?: string;
  peer?: UserSummary;
  /** Unix seconds. */
  peerReadAt?: number;
  waiting?: boolean;
  accepted?: boolean;

  group?: ChatGroup;
  members?: GroupMember[];
}

type Secrets = Record<string, Record<string, MediaSecret>>;

const KEY = CACHE_KEYS.threads;
const MOST_THREADS = 45;
const MOST_ROWS = 40;
const SAVE_AFTER_PUT_MS = 8_000;
const SAVE_AFTER_DROP_MS = 300;
const LOAD_WAIT_MS = 1_500;

/** The thread that something was put into last comes last. */
const threads = new Map<string, ThreadCacheEntry>();
/** Threads that were changed or dropped here and not stored since: of the others, another tab has newer ones. */
const changed = new Set<string>();
const dropped = new Set<string>();
const changedElsewhere = watchOtherTabs(KEY);
/** By thread: when it was dropped. Replies to what was asked for before have the messages that were cleared away. */
const droppedAt = new Map<string, number>();
const onceLoaded = new Set<() => void>();
let loading: Promise<void> | null = null;
let loaded = false;
let timer: ReturnType<typeof setTimeout> | undefined;
/** The next save takes something off the disk. */
let drops = false;
const inTurn = createQueue();

/** The key of a direct chat, by the other one's user id. */
export function threadKey(token: string, userId: string): string {
  return `d|${accountTag(token)}|${userId}`;
}

export function groupThreadKey(token: string, groupId: string): string {
  return `g|${accountTag(token)}|${groupId}`;
}

/** The tag of the account whose chat a key names. */
export function tagOf(key: string): string {
  return key.replace(/^[dg]\|/, '').split('|', 1)[0] ?? '';
}

/** Older versions kept a chat under the other one's username: this is it, for such a key. */
export function oldNameIn(key: string): string | null {
  return /^[dg]\|/.test(key) ? null : key.slice(key.indexOf('|') + 1);
}

export function getThreadCache(key: string | null | undefined): ThreadCacheEntry | null {
  void load();
  return (key && threads.get(key)) || null;
}

/** Lays the patch over the thread's entry. `asked`: from `askedNow`, before the patch was asked for. */
export function putThreadCache(
  key: string | null | undefined,
  patch: Partial<ThreadCacheEntry>,
  asked = askedNow(),
): void {
  if (!key || isOver(tagOf(key)) || isOutdated(key, asked)) return;
  void load();
  if (patch.msgs) seedKnownMessages(patch.msgs);
  const entry = { ...threads.get(key), ...patch, at: Date.now() };
  if (entry.msgs) entry.msgs = entry.msgs.slice(-MOST_ROWS);
  entry.newest = entry.msgs?.at(-1)?.created_at;
  threads.delete(key);
  threads.set(key, entry);
  changed.add(key);
  trim();
  saveAfter(SAVE_AFTER_PUT_MS);
}

export function dropThreadCache(key: string | null | undefined): void {
  if (!key) return;
  void load();
  threads.delete(key);
  dropped.add(key);
  droppedAt.set(key, askedNow());
  saveAfter(SAVE_AFTER_DROP_MS);
}

/** Drops the threads of sessions that are over, also those that aren't read yet. */
export function forgetThreads(): void {
  for (const key of threads.keys()) if (isOver(tagOf(key))) threads.delete(key);
  void load();
  saveAfter(SAVE_AFTER_DROP_MS);
}

const isOutdated = (key: string, asked: number) => asked < (droppedAt.get(key) ?? 0);

/** Settles when all that is in the cache is stored. */
export function flushThreadCache(): Promise<void> {
  clearTimeout(timer);
  timer = undefined;
  drops = false;
  return inTurn(save);
}

export function threadCacheLoaded(): boolean {
  void load();
  return loaded;
}

/** Calls back once, at once when the stored threads have been read. */
export function onThreadCacheLoaded(callback: () => void): () => void {
  void load();
  if (loaded) {
    callback();
    return () => undefined;
  }
  const waiting = () => callback();
  onceLoaded.add(waiting);
  return () => void onceLoaded.delete(waiting);
}

/** The people whose chats are kept, named as they were when each chat was last looked at. */
export async function cachedPeers(token: string): Promise<UserSummary[]> {
  await loadedSoon();
  return [...threads].flatMap(([key, { peer }]) =>
    peer?.user_id && tagOf(key) === accountTag(token) ? [peer] : [],
  );
}

/** Takes over what older versions kept under a name. If nobody knows whose it was, it comes from the server. */
export async function moveOldThreads(
  token: string,
  idOf: (name: string) => string | undefined,
): Promise<void> {
  await load();
  for (const [key, entry] of threads) {
    const name = tagOf(key) === accountTag(token) && oldNameIn(key);
    if (!name) continue;
    dropThreadCache(key);
    const userId = idOf(name);
    const moved = userId && threadKey(token, userId);
    if (!moved || threads.has(moved)) continue;
    threads.set(moved, entry);
    changed.add(moved);
  }
}

/** Adds a message that has arrived, so that its chat opens with it. */
export async function cacheIncomingDm(
  token: string,
  { message, from }: Pick<DmEvent, 'message' | 'from'>,
  decrypt: (message: DmMessage, from: string) => Promise<DmMessage | null>,
): Promise<void> {
  try {
    if (!from || !message) return;
    const readable = await decrypt(message, from);
    await loadedSoon();
    const key = threadKey(token, from);
    const cached = getThreadCache(key)?.msgs ?? [];
    const added = readable ? missingIn(cached, [readable]) : [];
    if (added.length > 0) putThreadCache(key, { msgs: [...cached, ...added] });
  } catch {
    // The chat itself will load it.
  }
}

/**
 * Adds messages that the list of chats brought along, newest chat first. They push no chat out, and don't count as a
 * look at theirs: more may lie between them and what is held.
 */
export async function addRecentToCache(
  token: string,
  chats: { user: Pick<UserSummary, 'user_id'>; messages: DmMessage[] }[],
  asked = askedNow(),
): Promise<void> {
  await loadedSoon();
  if (isOver(token)) return;
  const fresh: [string, ThreadCacheEntry][] = [];
  let hasNews = false;
  for (const { user, messages } of chats) {
    const key = threadKey(token, user.user_id);
    const held = threads.get(key);
    const added = missingIn(held?.msgs, messages);
    if (
      isOutdated(key, asked) ||
      added.length === 0 ||
      (!held && threads.size + fresh.length >= MOST_THREADS)
    )
      continue;
    hasNews = true;
    changed.add(key);
    seedKnownMessages(added);
    const msgs = [...(held?.msgs ?? []), ...added].sort((a, b) => (a.created_at || 0) - (b.created_at || 0));
    const entry = { ...held, at: held?.at ?? 0, msgs: msgs.slice(-MOST_ROWS) };
    if (held) threads.set(key, entry);
    else fresh.push([key, entry]);
  }
  // The list comes every few seconds: without news it must not put off what waits to be saved.
  if (!hasNews) return;
  // In front, where chats are pushed out first: those that the user opened stay longer.
  const all = [...fresh.reverse(), ...threads];
  threads.clear();
  for (const [key, entry] of all) threads.set(key, entry);
  saveAfter(SAVE_AFTER_PUT_MS);
}

function missingIn(cached: CachedRow[] = [], messages: CachedRow[]): CachedRow[] {
  const held = new Set(cached.flatMap((row) => [row.id, row.server_id]));
  return messages.flatMap(({ justArrived: _, ...row }) => (row.id && !held.has(row.id) ? [row] : []));
}

/** Waits for what is stored, but not for ever. */
async function loadedSoon(): Promise<void> {
  let patience: ReturnType<typeof setTimeout> | undefined;
  await Promise.race([load(), new Promise((resolve) => (patience = setTimeout(resolve, LOAD_WAIT_MS)))]);
  clearTimeout(patience);
}

function trim(): void {
  for (const key of threads.keys()) {
    if (threads.size <= MOST_THREADS) return;
    threads.delete(key);
  }
}

function saveAfter(ms: number): void {
  // What is put meanwhile doesn't put that off.
  if (drops && ms > SAVE_AFTER_DROP_MS) return;
  drops = ms === SAVE_AFTER_DROP_MS;
  clearTimeout(timer);
  timer = setTimeout(() => void flushThreadCache(), ms);
}

/** Waits for the stored threads first: what hasn't been read yet must not be written over. */
async function save(): Promise<void> {
  await load();
  if (changedElsewhere()) await readStored();
  changed.clear();
  dropped.clear();
  const secrets: Secrets = {};
  for (const [key, { msgs = [] }] of threads) {
    const held = msgs.flatMap((row) => (row.media_secret ? [[row.id, row.media_secret] as const] : []));
    if (held.length > 0) secrets[key] = Object.fromEntries(held);
  }
  const text = JSON.stringify(Object.fromEntries(threads), withoutMediaSecrets);
  await Promise.all([kv.set(KEY, text).catch(() => undefined), putSecret(KEY, JSON.stringify(secrets))]);
}

function load(): Promise<void> {
  return (loading ??= (async () => {
    onActivity((now) => {
      if (now !== 'active' && timer !== undefined) void flushThreadCache();
    });
    await readStored();
    loaded = true;
    for (const callback of onceLoaded) {
      try {
        callback();
      } catch (error) {
        console.warn('a listener failed', error);
      }
    }
    onceLoaded.clear();
  })());
}

async function readStored(): Promise<void> {
  try {
    const [stored, secrets] = await Promise.all([kv.get(KEY), getSecret(KEY)]);
    takeStored(parse<Record<string, ThreadCacheEntry>>(stored), parse<Secrets>(secrets));
  } catch {
    // An empty cache: chats load from the server.
  }
}

function takeStored(stored: Record<string, ThreadCacheEntry>, secrets: Secrets): void {
  const restored = new Map<string, ThreadCacheEntry>();
  for (const [name, entry] of Object.entries(stored)) {
    const key = oldNameIn(name) && entry.peer?.user_id ? threadKey(tagOf(name), entry.peer.user_id) : name;
    if (dropped.has(key) || isOver(tagOf(key))) continue;
    const opens = new Map(Object.entries(secrets[name] ?? {}));
    const msgs = entry.msgs?.map((row) => ({ ...row, media_secret: row.media_secret ?? opens.get(row.id) }));
    restored.set(key, { ...entry, msgs });
    seedKnownMessages(msgs ?? []);
  }
  for (const [key, entry] of threads) {
    if (!changed.has(key)) continue;
    const whole = { ...restored.get(key), ...entry };
    restored.delete(key);
    restored.set(key, whole);
  }
  threads.clear();
  for (const [key, entry] of restored) threads.set(key, entry);
  trim();
}

function parse<T extends object>(text: string | null): T {
  try {
    return (JSON.parse(text || '{}') as T | null) ?? ({} as T);
  } catch {
    return {} as T;
  }
}
