import { sessionAddress } from '#/config';

/** Tells the server how long something took. Nobody waits for it, and it never fails. */
export function reportTiming(token: string | null | undefined, kind: string, steps: object): void {
  if (!token) return;
  try {
    fetch(sessionAddress('/debug/timing', token), {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ token, kind, steps }),
    }).catch(() => undefined);
  } catch {
    // Diagnostics are best effort.
  }
}
