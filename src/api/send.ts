import { hedged } from '#/lib/hedge';
import { NoAnswer } from '#/lib/insist';
import { pause } from '#/lib/pause';
import { emitUnanswered } from '#/lib/serverBack';
import { ask, type TextRequest } from '#/platform/ask';
import type { HttpReply } from '#/platform/http';

export const FIRST_TRY_MS = 9_000;
const LONG_MS = 25_000;
const RETRY_PAUSE_MS = 150;

const SLOW = 'The connection is slow';
const UNREACHABLE = "Couldn't reach the server. Check your connection and try again.";

/**
 * Sends a request within the limits that its kind allows; answers a reply of any status. One that sends its
 * headers and then stalls has not answered. A call that fails in all its tries is told to `onUnanswered`.
 */
export async function fetchLimited(
  address: string,
  request: TextRequest,
  isRead: boolean,
  firstTryMs = FIRST_TRY_MS,
  isHedged = false,
): Promise<HttpReply> {
  try {
    return await send(address, request, isRead, firstTryMs, isHedged);
  } catch (error) {
    emitUnanswered();
    throw error;
  }
}

function send(
  address: string,
  request: TextRequest,
  isRead: boolean,
  firstTryMs: number,
  isHedged: boolean,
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

async function sendOnce(address: string, request: TextRequest, limitMs: number): Promise<HttpReply> {
  const abort = new AbortController();
  const timer = setTimeout(() => abort.abort(), limitMs);
  try {
    return await exchange(address, request, abort.signal);
  } finally {
    clearTimeout(timer);
  }
}

/** The platforms' own words for a failure ("Failed to fetch") tell people nothing. */
async function exchange(address: string, request: TextRequest, signal: AbortSignal): Promise<HttpReply> {
  try {
    return await ask(address, request, signal);
  } catch {
    throw new NoAnswer(signal.aborted ? SLOW : UNREACHABLE);
  }
}
