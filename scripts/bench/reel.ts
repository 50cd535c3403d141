// How evenly a swipe brings the next voice of the reel, while one plays.
import { type CDPSession, chromium, type Page } from '@playwright/test';
import { join } from 'node:path';
import { createSampleWorld } from '../../server/demo/world';
import { startServer } from '../../tests/server';
import { percentile, print, sized } from '../figures';

const SWIPES = sized(12, 1);
const FRAME_MS = 1000 / 60;

async function main() {
  const server = await startServer({ web: join(__dirname, '..', '..', 'dist-gallery') });
  await createSampleWorld(server.app);
  const session = await server.newAccount('Listener');
  const browser = await chromium.launch({
    executablePath: process.env.KIVO_CHROMIUM || undefined,
    args: ['--autoplay-policy=no-user-gesture-required'],
  });
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true });
  await context.addInitScript((stored) => {
    localStorage.setItem('morvex.session', JSON.stringify(stored));
    localStorage.setItem('morvex.accounts', JSON.stringify([stored]));
  }, session);
  const page = await context.newPage();
  await page.goto(`${server.address}/?gallery=reel`);
  await page.getByRole('button', { name: 'Open the reel' }).click();
  await page.getByLabel('Waveform').first().waitFor();
  await page.waitForTimeout(2_000);

  const finger = await context.newCDPSession(page);
  const frames: number[] = [];
  for (let swipe = 0; swipe < SWIPES; swipe += 1) {
    const times = frameTimes(page);
    await swipeUp(finger);
    frames.push(...(await times));
  }
  print('a swipe: frame time, median', percentile(frames, 0.5), 'ms');
  print('a swipe: frame time, 99 of 100', percentile(frames, 0.99), 'ms');
  print('frames dropped in a swipe', frames.filter((time) => time > 1.5 * FRAME_MS).length / SWIPES, '');
  await browser.close();
  await server.close();
}

async function swipeUp(finger: CDPSession): Promise<void> {
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints: y === undefined ? [] : [{ x: 180, y }] });
  await touch('touchStart', 620);
  for (let y = 600; y >= 120; y -= 40) await touch('touchMove', y);
  await touch('touchEnd');
}

/** From the first touch until the next voice has begun. */
function frameTimes(page: Page): Promise<number[]> {
  return page.evaluate(async () => {
    const stamps = [performance.now()];
    while (performance.now() - (stamps[0] ?? 0) < 1_500) {
      stamps.push(await new Promise<number>(requestAnimationFrame));
    }
    return stamps.slice(2).map((stamp, index) => stamp - (stamps[index + 1] ?? 0));
  });
}

void main();
