import os from 'node:os';
import { setTimeout as wait } from 'node:timers/promises';

/** In ms, by a clock that nobody sets, and that goes on while the computer sleeps. */
export const steadyNow = () => Math.round(os.uptime() * 1000);

/** Runs the work again and again; a failure is told and ends nothing. Answers how to stop. */
export function repeat(work: () => void, ms: number): () => void {
  const timer = setInterval(() => guarded(work), ms).unref();
  return () => clearInterval(timer);
}

/** Others get this many times as long as each piece took. */
const REST = 3;

/** Does a long work a piece at a time, for as long as `doSome` answers that there is more. */
export async function inPieces(doSome: () => boolean): Promise<void> {
  for (;;) {
    const start = performance.now();
    if (!doSome()) return;
    await wait((performance.now() - start) * REST, undefined, { ref: false });
  }
}

/** Starts what nobody waits for. A failure, also a late one, is told in the log; without this it would end the server. */
export function guarded(work: () => unknown): void {
  (async () => work())().catch(console.error);
}
