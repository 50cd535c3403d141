import { sessionAddress } from '#/config';
import type { Body, Path, Reply } from '#/contract';
import { TakenBack } from '#/lib/insist';
import { pause } from '#/lib/pause';
import { PAGE_HEADER } from '#/lib/pageName';
import { noteRestrictionError } from '#/lib/restriction';
import type { HttpReply } from '#/platform/http';
import { isReadPath } from './readPaths';
import { failureText, fetchLimited } from './send';

const HEDGE_MS = 1_200;
const BUSY_RETRIES = 4;
const BUSY_PAUSE_MS = 500;

/** A browser still sends these calls when their page is closed. */
const LAST_WORDS = new Set(['/call/hangup', '/groups/call/leave']);

let authExpired: (() => void) | null = null;

export function setAuthExpiredHandler(handler: (() => void) | null): void {
  authExpired = handler;
}

export function notifyAuthExpired(): void {
  authExpired?.();
}

/** The one road of the API's calls. Throws an error whose message is fit to show. */
export async function post<P extends Path>(path: P, body: Body<P> & { token: string }): Promise<Reply<P>> {
  const { status, text } = await sendPatiently(path, body);
  const ok = status >= 200 && status < 300;
  const value = parse(text, ok);
  if (value === null) throw new Error('Something went wrong (bad reply)');
  if (status === 401) notifyAuthExpired();
  if (ok) return value as Reply<P>;

  const error = String((value as { error?: unknown }).error || '');
  const condition = status === 403 ? noteRestrictionError(error, body.token) : null;
  if (condition) throw new Error(condition);
  if (status === 429) throw new Error('Please try again');
  throw new (status === 410 ? TakenBack : Error)(failureText(status, text));
}

async function sendPatiently(path: string, body: { token: string }): Promise<HttpReply> {
  const address = sessionAddress(path, body.token);
  const isChat = path.startsWith('/dm/') || path.startsWith('/groups/');
  const kind = { isRead: isReadPath(path), ...(isChat && { isHedged: true, firstTryMs: HEDGE_MS }) };
  const request = {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', ...PAGE_HEADER },
    body: JSON.stringify(body),
    keepalive: LAST_WORDS.has(path),
  };
  for (let retry = 0; ; retry += 1) {
    const answer = await fetchLimited(address, request, kind);
    if (answer.status !== 429 || retry === BUSY_RETRIES) return answer;
    await pause(BUSY_PAUSE_MS * (retry + 1));
  }
}

function parse(text: string, ok: boolean): unknown {
  try {
    return JSON.parse(text) as unknown;
  } catch {
    return ok ? null : {};
  }
}
