import type { Page } from '@playwright/test';
import { devtools } from './devtools';

const SPEEDS = {
  /** The browser itself knows that there is no connection. */
  offline: { offline: true, latency: 0, downloadThroughput: 0, uploadThroughput: 0 },
  /** A phone at the edge of the net: 400 kbit/s, and each answer half a second late. */
  slow: { offline: false, latency: 500, downloadThroughput: 50_000, uploadThroughput: 50_000 },
  fast: { offline: false, latency: 0, downloadThroughput: -1, uploadThroughput: -1 },
};

export type Speed = keyof typeof SPEEDS;

/** Holds for the requests that begin from now on. */
export async function setSpeed(page: Page, speed: Speed): Promise<void> {
  const session = await devtools(page);
  await session.send('Network.enable');
  await session.send('Network.emulateNetworkConditions', SPEEDS[speed]);
}
