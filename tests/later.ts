import { vi } from 'vitest';
import { pause } from '#/lib/pause';

/** Goes so far ahead by the clock that nobody sets, until globals are restored. */
export async function skip(ms: number): Promise<void> {
  // Whatever the server is doing would count as long work.
  await pause(100);
  const clock = performance;
  vi.stubGlobal('performance', { now: () => clock.now() + ms });
}
