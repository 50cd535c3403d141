import { tokenInForce } from './accountInForce';
import { serverTime } from './serverTime';
import { createBus, createStore, useStore } from './store';

export type Restriction =
  { kind: 'suspended'; reason: string } | { kind: 'timeout'; until: number; reason: string };

interface Timeout {
  until: number;
  reason: string;
}

const SUSPENDED_TEXT = 'This account has been suspended.';
const TIMEOUT_TEXT = 'Your account is on a time-out right now.';
const STANDARD_SENTENCE = /^This account has been suspended for breaking the community rules\.?\s*/i;

let timeout: Timeout | null = null;
let suspension: { reason: string } | null = null;
const shown = createStore<Restriction | null>(null);
/** What the server says of any account of this phone; null: it can be used. */
export const restrictionNews = createBus<[token: string | null, restriction: Restriction | null]>();

/** Another user is in use now. A new token of the same user keeps what was held. */
export function resetRestriction(): void {
  timeout = null;
  suspension = null;
  publish();
}

/**
 * Reads the conditions that a 403 carries in its text and answers what to show, or null for any other text.
 * The store only changes for the session in force: other accounts of this phone make requests too.
 */
export function noteRestrictionError(
  text: string | null | undefined,
  token = tokenInForce.get(),
): string | null {
  const inForce = token === tokenInForce.get();
  const suspended = /^SUSPENDED\|([\s\S]*)$/.exec(text ?? '');
  if (suspended) {
    const reason = (suspended[1] ?? '').replace(STANDARD_SENTENCE, '').replace(/^Reason:\s*/i, '');
    if (inForce) setSuspended(reason);
    else restrictionNews.emit(token, { kind: 'suspended', reason });
    return SUSPENDED_TEXT;
  }
  const restricted = /^RESTRICTED\|(\d+)\|([\s\S]*)$/.exec(text ?? '');
  if (restricted) {
    const news = { until: Number(restricted[1]), reason: restricted[2] ?? '' };
    if (inForce) setRestriction(news);
    else restrictionNews.emit(token, { kind: 'timeout', ...news });
    return TIMEOUT_TEXT;
  }
  return null;
}

export function setRestriction(value: { until: number; reason?: string | null } | null | undefined): void {
  const running = value && value.until !== 0 && value.until * 1000 > serverTime();
  timeout = running ? { until: value.until, reason: value.reason ?? '' } : null;
  publish();
  restrictionNews.emit(tokenInForce.get(), current());
}

export function setSuspended(reason: string | null | undefined): void {
  suspension ??= { reason: reason ?? '' };
  publish();
  restrictionNews.emit(tokenInForce.get(), current());
}

export const isRestricted = () => shown.get() !== null;

export function useRestriction(): Restriction | null {
  return useStore(shown);
}

/** The last published object stays while it says the same, so that views draw only on a real change. */
function publish(): void {
  shown.set((before) => {
    const now = current();
    return JSON.stringify(now) === JSON.stringify(before) ? before : now;
  });
}

function current(): Restriction | null {
  if (suspension) return { kind: 'suspended', ...suspension };
  return timeout && { kind: 'timeout', ...timeout };
}
