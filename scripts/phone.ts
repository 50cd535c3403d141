import { chromium, type Browser, type BrowserContext, type Page } from '@playwright/test';
import type { SessionReply } from '#/contract/auth';
import { callsOf } from '../tests/app/calls';
import type { TestServer } from '../tests/server';

export function openBrowser(...args: string[]): Promise<Browser> {
  return chromium.launch({ executablePath: process.env.KIVO_CHROMIUM || undefined, args });
}

/** Starts a sound without a tap before it. */
export const AUTOPLAY = '--autoplay-policy=no-user-gesture-required';

/** A phone on which somebody is signed in, as after an earlier start. */
export async function signedInPhone(
  browser: Browser,
  server: TestServer,
  session: SessionReply,
): Promise<BrowserContext> {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true });
  // Without the key of its pictures the app would draw all screens a second time when that comes.
  const { key } = await callsOf(server, session)('/media/key', {});
  await context.addInitScript(
    (stored) => {
      if (localStorage.getItem('morvex.session')) return;
      localStorage.setItem('morvex.session', JSON.stringify(stored.session));
      localStorage.setItem('morvex.accounts', JSON.stringify([stored.session]));
      localStorage.setItem('morvex.mediakey', stored.key);
    },
    { session, key },
  );
  return context;
}

/** How long each frame of the next while takes. */
export function frameTimes(page: Page, during: number): Promise<number[]> {
  return page.evaluate(async (length) => {
    const start = performance.now();
    const stamps: number[] = [];
    while (performance.now() - start < length) {
      stamps.push(await new Promise<number>(requestAnimationFrame));
    }
    return stamps.slice(1).map((stamp, index) => stamp - (stamps[index] ?? 0));
  }, during);
}
