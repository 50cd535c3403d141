// How evenly a swipe brings the next voice of the reel, while one plays.
import type { CDPSession } from '@playwright/test';
import { join } from 'node:path';
import { createSampleWorld } from '../../server/demo/world';
import { startServer } from '../../tests/server';
import { percentile, print, sized } from '../figures';
import { AUTOPLAY, frameTimes, openBrowser, signedInPhone } from '../phone';

/**
 * The sample world is created before the listener's page opens, and a pause after the first
 * waveform keeps the opening out of the figures. Each swipe is then recorded in a window of its
 * own, and the frame times of all windows are pooled for the percentiles.
 */
const SWIPES = sized(12, 1);
const FRAME_MS = 1000 / 60;

async function main() {
  const server = await startServer({ web: join(__dirname, '..', '..', 'dist-gallery') });
  await createSampleWorld(server.app);
  const session = await server.newAccount('Listener');
  const browser = await openBrowser(AUTOPLAY);
  const context = await signedInPhone(browser, server, session);
  const page = await context.newPage();
  await page.goto(`${server.address}/?gallery=reel`);
  await page.getByRole('button', { name: 'Open the reel' }).click();
  await page.getByLabel('Waveform').first().waitFor();
  await page.waitForTimeout(2_000);

  const finger = await context.newCDPSession(page);
  const frames: number[] = [];
  for (let swipe = 0; swipe < SWIPES; swipe += 1) {
    // From the first touch until the next voice has begun.
    const times = frameTimes(page, 1_500);
    await swipeUp(finger);
    frames.push(...(await times));
  }
  print('a swipe: frame time, median', percentile(frames, 0.5), 'ms');
  print('a swipe: frame time, 99 of 100', percentile(frames, 0.99), 'ms');
  // The limit is 25 ms: a frame of 16.7 ms passes, one of 33.3 ms counts. A frame of 100 ms also
  // counts once, so this is the average number of late frames in a swipe, not of refreshes missed.
  print('frames dropped in a swipe', frames.filter((time) => time > 1.5 * FRAME_MS).length / SWIPES, '');
  await browser.close();
  await server.close();
}

async function swipeUp(finger: CDPSession): Promise<void> {
  // The protocol wants an empty list of points when a touch ends, hence the optional height.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints: y === undefined ? [] : [{ x: 180, y }] });
  await touch('touchStart', 620);
  // Thirteen moves of 40 pixels or less carry the finger from 620 to 120. Each is awaited, so they
  // arrive in order.
  for (let y = 600; y >= 120; y -= 40) await touch('touchMove', y);
  await touch('touchEnd');
}

void main();
