// Notes on a processor slowed 4 times: how evenly a strip of 30 scrolls, and how evenly the fullest scene plays.
import type { CDPSession, Page } from '@playwright/test';
import { join } from 'node:path';
import { startServer } from '../../tests/server';
import { percentile, print } from '../figures';
import { frameTimes, openBrowser } from '../phone';

/**
 * One devtools session serves the whole run: it slows the processor, moves the strip and reads the
 * browser's counter of busy time. Each subject goes through tell, which records frames while an
 * action runs and sets the busy time against the same span. The strip is measured first, then two
 * scenes are picked and replayed in turn.
 */
const SLOWED = 4;
const STRIP_MS = 3000;
const PLAY_MS = 3000;

async function main() {
  const server = await startServer({ web: join(__dirname, '..', '..', 'dist-gallery') });
  const browser = await openBrowser();
  const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
  await page.goto(`${server.address}/?gallery=notes`);
  const strip = await page.getByRole('button', { name: 'Chat with Ines' }).first().boundingBox();
  if (!strip) throw new Error('the strip has no faces');
  const devtools = await page.context().newCDPSession(page);
  // Its own time on the processor: a busy machine doesn't count.
  await devtools.send('Performance.enable', { timeDomain: 'threadTicks' });
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWED });
  await page.waitForTimeout(5000);

  const swipe = async () => {
    // The distances add up to 2500 pixels one way and 2500 back, so the strip ends where it began.
    // At 2000 pixels a second that is about 2.5 seconds of movement, within the 3 seconds
    // recorded.
    for (const distance of [-900, -900, -700, 1200, 1300]) {
      await devtools.send('Input.synthesizeScrollGesture', {
        x: strip.x + 40,
        y: strip.y + 60,
        xDistance: distance,
        speed: 2000,
      });
    }
  };
  await tell('a strip of 30 notes', page, devtools, STRIP_MS, swipe);

  for (const scene of ['Pocket Magic', 'Crayon Time']) {
    const swatch = page.getByRole('radio', { name: scene, exact: true });
    await swatch.scrollIntoViewIfNeeded();
    await swatch.click();
    // Choosing a scene is followed by a pause as long as a measurement, so what the click set off
    // stays out of the figures; the replay is what gets measured.
    await page.waitForTimeout(PLAY_MS);
    const again = page.getByRole('button', { name: 'Once more' });
    await tell(`${scene} at full size`, page, devtools, PLAY_MS, () => again.click());
  }
  await browser.close();
  await server.close();
}

async function tell(
  what: string,
  page: Page,
  devtools: CDPSession,
  during: number,
  act: () => Promise<void>,
) {
  const before = await busySeconds(devtools);
  // Started before the action and awaited after it, so the recording covers the action from its
  // beginning.
  const measured = frameTimes(page, during);
  await act();
  const frames = await measured;
  const perSecond = (frames.length * 1000) / frames.reduce((sum, time) => sum + time, 0);
  print(`${what}: frames a second`, perSecond, '');
  print(`${what}: frame time, 99 of 100`, percentile(frames, 0.99), 'ms');
  const busy = (await busySeconds(devtools)) - before;
  // Three seconds hold 180 sixtieths, so 0.9 seconds of work come out as 5 ms for each.
  print(`${what}: work for each sixtieth of a second`, (busy * 1000) / (during / (1000 / 60)), 'ms');
}

async function busySeconds(devtools: CDPSession): Promise<number> {
  const { metrics } = await devtools.send('Performance.getMetrics');
  // The counter is a running total in seconds, so only the difference of two readings means
  // anything. If it is missing, NaN shows up in the printed figure instead of a false zero.
  return metrics.find(({ name }) => name === 'TaskDuration')?.value ?? NaN;
}

void main();
