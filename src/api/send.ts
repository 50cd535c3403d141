import { hedged } from '#/lib/hedge';
import { NoAnswer } from '#/lib/insist';
import { pause } from '#/lib/pause';
import { emitUnanswered } from '#/lib/serverBack';
import { ask, type TextRequest } from '#/platform/ask';
import type { HttpReply } from '#/platform/http';

const FIRST_TRY_MS = 9_000;
const LONG_MS = 25_000;
const RETRY_PAUSE_MS = 150;

const SLOW = 'The connection is slow';
const UNREACHABLE = "Couldn't reach the server. Check your connection and try again.";

interface CallKind {
  /** May be sent again when it isn't answered. */
  isRead?: boolean;
  firstTryMs?: number;
  /** The second try goes out while the first one still may be answered. */
  isHedged?: boolean;
}

/**
 * Sends a request within the limits that its kind allows; answers a reply of any status that the server itself gave.
 * One that sends its headers and then stalls has not answered. A call that fails in all its tries is told to `onUnanswered`.
 */
export async function fetchLimited(
  address: string,
  request: TextRequest,
  kind: CallKind = {},
): Promise<HttpReply> {
  try {
    return await send(address, request, kind);
  } catch (error) {
    emitUnanswered();
    throw error;
  }
}

function send(
  address: string,
  request: TextRequest,
  { isRead = false, firstTryMs = FIRST_TRY_MS, isHedged = false }: CallKind,
): Promise<HttpReply> {
  if (isRead && isHedged) {
    const limits = { hedgeMs: firstTryMs, limitMs: LONG_MS, slow: SLOW };
    return hedged((signal) => exchange(address, request, signal), limits);
  }
  if (!isRead) return sendOnce(address, request, LONG_MS);
  return sendOnce(address, request, firstTryMs).catch(async () => {
    await pause(RETRY_PAUSE_MS);
    return sendOnce(address, request, LONG_MS);
  });
}

/** Tries once, and tells `onUnanswered` nothing. */
export async function sendOnce(address: string, request: TextRequest, limitMs: number): Promise<HttpReply> {
  const abort = new AbortController();
  const timer = setTimeout(() => abort.abort(), limitMs);
  try {
    return await exchange(address, request, abort.signal);
  } finally {
    clearTimeout(timer);
  }
}

async function exchange(address: string, request: TextRequest, signal: AbortSignal): Promise<HttpReply> {
  const reply = await ask(address, request, signal).catch(() => {
    // The platforms' own words for a failure ("Failed to fetch") tell people nothing.
    throw new NoAnswer(signal.aborted ? SLOW : UNREACHABLE);
  });
  if (!isAway(reply)) return reply;
  throw new NoAnswer(failureText(reply.status, reply.text));
}

/** The server restarts, or what stands before it doesn't get through to it: the call may have been done or not. */
const isAway = ({ status }: HttpReply) => status >= 502 && status <= 504;

/** What people read when a call hasn't succeeded. */
export function failureText(status: number, text: string): string {
  return String(parseObject(text).error || '') || `Something went wrong (${status})`;
}

export function parseObject(text: string): { error?: unknown } {
  try {
    return (JSON.parse(text) as { error?: unknown } | null) ?? {};
  } catch {
    return {};
  }
}
