import { sessionAddress } from '#/config';
import type { Body, Reply } from '#/contract';
import type { KeyCalls } from '#/contract/keys';
import { hedged } from '#/lib/hedge';
import { ask, type TextRequest } from '#/platform/ask';
import type { HttpReply } from '#/platform/http';

const LIMITS = { hedgeMs: 1_200, limitMs: 20_000, slow: 'The connection is slow — try again' };

/** The reply and its JSON body; an empty object where the body is something else. */
export function hedgedFetch(address: string, request: TextRequest): Promise<{ r: HttpReply; j: object }> {
  return hedged(async (signal) => {
    const r = await ask(address, request, signal);
    return { r, j: asObject(r.text) };
  }, LIMITS);
}

/** Opening messages waits for these calls, so they have limits of their own. */
export async function api<P extends keyof KeyCalls>(
  path: P,
  body: Body<P> & { token: string },
): Promise<Reply<P>> {
  const { r, j } = await hedgedFetch(sessionAddress(path, body.token), {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
  });
  const { status } = r;
  if (status >= 200 && status < 300) return j as Reply<P>;
  const { error } = j as { error?: string };
  throw Object.assign(new Error(error || `Something went wrong (${status})`), { status });
}

function asObject(text: string): object {
  try {
    const value = JSON.parse(text) as unknown;
    return typeof value === 'object' && value !== null ? value : {};
  } catch {
    return {};
  }
}
