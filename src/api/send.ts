import { hedged } from '#/lib/hedge';

/** A reply whose body has arrived. One that answers its headers and then stalls has not answered. */
export interface Answer {
  status: number;
  text: string;
}

export const FIRST_TRY_MS = 9_000;
const LONG_MS = 25_000;
const RETRY_PAUSE_MS = 150;

const SLOW = 'The connection is slow';
const UNREACHABLE = "Couldn't reach the server. Check your connection and try again.";

/** Sends a request within the limits that its kind allows; answers a reply of any status. */
export function fetchLimited(
  address: string,
  request: RequestInit,
  isRead: boolean,
  firstTryMs = FIRST_TRY_MS,
  isHedged = false,
): Promise<Answer> {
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

async function sendOnce(address: string, request: RequestInit, limitMs: number): Promise<Answer> {
  const abort = new AbortController();
  const timer = setTimeout(() => abort.abort(), limitMs);
  try {
    return await exchange(address, request, abort.signal);
  } finally {
    clearTimeout(timer);
  }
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

export function pause(ms: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, ms));
}
