// Whether many moving pieces stay smooth on a slow phone's browser: 60 pieces of 41 steps, processor slowed 4 times.
import type { CDPSession } from '@playwright/test';
import { join } from 'node:path';
import { startServer } from '../../tests/server';
import { percentile, print, sized } from '../figures';
import { frameTimes, openBrowser } from '../phone';

const SLOWED = 4;
const SECONDS = sized(5, 0.5);

async function main() {
  const server = await startServer({ web: join(__dirname, '..', '..', 'dist-gallery') });
  const browser = await openBrowser();
  const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
  await page.goto(`${server.address}/?gallery=keyframes`);
  await page.getByTestId('many pieces').scrollIntoViewIfNeeded();

  // The slowdown and the counters start only once the page is loaded and scrolled into place, and
  // the second's pause after them keeps the change itself out of the figures.
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWED });
  await devtools.send('Performance.enable');
  await page.waitForTimeout(1000);

  const before = await busySeconds(devtools);
  const frames = await frameTimes(page, SECONDS * 1000);
  // The browser's count of script time only grows, so the difference between two readings is what
  // the measured stretch took.
  const busy = (await busySeconds(devtools)) - before;

  // The frames are divided by the sum of their own times, not by the planned length: 120 frames
  // that add up to 2,400 ms make 50 a second.
  print(
    '60 moving pieces: frames a second',
    (frames.length * 1000) / frames.reduce((sum, time) => sum + time, 0),
    '',
  );
  print('60 moving pieces: frame time, 99 of 100', percentile(frames, 0.99), 'ms');
  print('60 moving pieces: script a frame', (busy * 1000) / frames.length, 'ms');
  await browser.close();
  await server.close();
}

async function busySeconds(devtools: CDPSession): Promise<number> {
  const { metrics } = await devtools.send('Performance.getMetrics');
  // A missing counter becomes NaN, which spoils the printed figure visibly, where a 0 would pass
  // for a very good result.
  return metrics.find(({ name }) => name === 'ScriptDuration')?.value ?? NaN;
}

void main();
