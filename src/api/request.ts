import { serverAddress } from '#/config';
import type { Body, Path, Reply } from '#/contract';
import { noteRestrictionError } from '#/lib/restriction';

/** A reply whose body has arrived. One that answers its headers and then stalls has not answered. */
export interface Answer {
  status: number;
  text: string;
}

const FIRST_TRY_MS = 9_000;
const LONG_MS = 25_000;
const RETRY_PAUSE_MS = 150;
const HEDGE_MS = 1_200;
const BUSY_RETRIES = 4;
const BUSY_PAUSE_MS = 500;

const SLOW = 'The connection is slow';
const UNREACHABLE = "Couldn't reach the server. Check your connection and try again.";

/** Calls that may be sent twice, by the beginning of their path. */
const READ_PREFIXES = [
  '/feeds/list',
  '/feeds/genres',
  '/feeds/posts',
  '/visual/user',
  '/visual/get',
  '/visual/comments',
  '/visual/saved',
  '/visual/feeds/list',
  '/visual/feeds/posts',
  '/visual/analytics',
  '/posts/user',
  '/posts/comments',
  '/posts/saved',
  '/posts/get',
  '/posts/reposts',
  '/posts/analytics',
  '/posts/insights',
  '/playlists/list',
  '/playlists/get',
  '/playlists/posts',
  '/playlists/containing',
  '/follow/list',
  '/follow/requests',
  '/people/suggested',
  '/search/users',
  '/dm/list',
  '/dm/open',
  '/groups/list',
  '/groups/open',
  '/notes/feed',
  '/stories/tray',
  '/stories/of_user',
  '/stories/ring_status',
  '/stories/comments',
  '/stories/activity',
  '/stories/archive',
  '/notifications/list',
  '/notifications/unread_count',
  '/account/suggestions',
  '/account/blocked',
  '/keys/get',
];
/** Reads whose path is also the beginning of a write's. */
const READ_EXACT = new Set([
  '/feed',
  '/visual/feed',
  '/profile',
  '/rings',
  '/presence',
  '/highlights',
  '/highlights/get',
]);

let authExpired: (() => void) | null = null;

export function setAuthExpiredHandler(handler: (() => void) | null): void {
  authExpired = handler;
}

export function notifyAuthExpired(): void {
  authExpired?.();
}

/** The one road of the API's calls. Throws an error whose message is fit to show. */
export async function post<P extends Path>(path: P, body: Body<P> & { token: string }): Promise<Reply<P>> {
  const { status, text } = await sendPatiently(path, JSON.stringify(body));
  const ok = status >= 200 && status < 300;
  const value = parse(text, ok);
  if (value === null) throw new Error('Something went wrong (bad reply)');
  if (status === 401) notifyAuthExpired();
  if (ok) return value as Reply<P>;

  const error = String((value as { error?: unknown }).error || '');
  const condition = status === 403 ? noteRestrictionError(error, body.token) : null;
  if (condition) throw new Error(condition);
  if (status === 429) throw new Error('Please try again');
  throw new Error(error || `Something went wrong (${status})`);
}

/** Sends a request within the limits that its kind allows; answers a reply of any status. */
export function fetchLimited(
  address: string,
  request: RequestInit,
  isRead: boolean,
  firstTryMs = FIRST_TRY_MS,
  hedged = false,
): Promise<Answer> {
  if (isRead && hedged) return sendHedged(address, request, firstTryMs);
  if (!isRead) return sendOnce(address, request, LONG_MS);
  return sendOnce(address, request, firstTryMs).catch(async () => {
    await pause(RETRY_PAUSE_MS);
    return sendOnce(address, request, LONG_MS);
  });
}

export function isReadPath(path: string): boolean {
  return READ_EXACT.has(path) || READ_PREFIXES.some((prefix) => path.startsWith(prefix));
}

async function sendPatiently(path: string, body: string): Promise<Answer> {
  const address = serverAddress(path);
  const isRead = isReadPath(path);
  const isChat = path.startsWith('/dm/') || path.startsWith('/groups/');
  const request = { method: 'POST', headers: { 'Content-Type': 'application/json' }, body };
  for (let retry = 0; ; retry += 1) {
    const answer = await fetchLimited(address, request, isRead, isChat ? HEDGE_MS : FIRST_TRY_MS, isChat);
    if (answer.status !== 429 || retry === BUSY_RETRIES) return answer;
    await pause(BUSY_PAUSE_MS * (retry + 1));
  }
}

async function sendOnce(address: string, request: RequestInit, limitMs: number): Promise<Answer> {
  const abort = new AbortController();
  const timer = setTimeout(() => abort.abort(), limitMs);
  try {
    return await exchange(address, request, abort.signal);
  } finally {
    clearTimeout(timer);
  }
}

/** A second copy sets out when the first is slow or fails; the first reply wins, whatever it says. */
function sendHedged(address: string, request: RequestInit, hedgeMs: number): Promise<Answer> {
  return new Promise((resolve, reject) => {
    const copies: AbortController[] = [];
    let failures = 0;
    let settled = false;
    const hedge = setTimeout(start, hedgeMs);
    const deadline = setTimeout(() => settle(() => reject(new Error(SLOW))), LONG_MS);

    function settle(answer: () => void) {
      if (settled) return;
      settled = true;
      clearTimeout(hedge);
      clearTimeout(deadline);
      answer();
      for (const copy of copies) copy.abort();
    }
    function start() {
      if (settled || copies.length === 2) return;
      const copy = new AbortController();
      copies.push(copy);
      exchange(address, request, copy.signal).then(
        (answer) => settle(() => resolve(answer)),
        (error: unknown) => {
          failures += 1;
          if (failures === 2) settle(() => reject(error));
          else if (copies.length === 1) {
            clearTimeout(hedge);
            start();
          }
        },
      );
    }
    start();
  });
}

/** The platforms' own words for a failure ("Failed to fetch") tell people nothing. */
async function exchange(address: string, request: RequestInit, signal: AbortSignal): Promise<Answer> {
  try {
    const reply = await fetch(address, { ...request, signal });
    return { status: reply.status, text: await reply.text() };
  } catch {
    throw new Error(signal.aborted ? SLOW : UNREACHABLE);
  }
}

function parse(text: string, ok: boolean): unknown {
  try {
    return JSON.parse(text) as unknown;
  } catch {
    return ok ? null : {};
  }
}

function pause(ms: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, ms));
}
