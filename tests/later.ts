import os from 'node:os';
import { vi } from 'vitest';

const uptime = os.uptime;
let skipped = 0;

/** Goes so far ahead by the clock that nobody sets. */
export function skip(ms: number): void {
  skipped += ms / 1000;
  vi.spyOn(os, 'uptime').mockImplementation(() => uptime() + skipped);
}
