// How soon another tab shows, and whether the bubble of the tab bar keeps up with the finger.
import type { Page } from '@playwright/test';
import { join } from 'node:path';
import { startServer } from '../../tests/server';
import { percentile, print, sized } from '../figures';
import { openBrowser, signedInPhone } from '../phone';

/**
 * An even number, so that the last tap leads back to the first tab, where the drag begins.
 */
const ROUNDS = sized(20, 2);

async function main() {
  const server = await startServer({ web: join(__dirname, '..', '..', 'dist') });
  const account = await server.newAccount('Tab Changer');
  const browser = await openBrowser();
  const page = await (await signedInPhone(browser, server, account)).newPage();
  await page.goto(server.address);
  await page.getByTestId('tab bar').waitFor();
  await page.getByTestId('intro').waitFor({ state: 'detached' });
  const bar = await page.getByTestId('tab bar').boundingBox();
  if (!bar) throw new Error('there is no tab bar');
  // The middle of one of five equal parts: in a bar from 0 to 390, slot(4) lies at x = 351.
  const slot = (index: number) => ({ x: bar.x + (bar.width * (index + 0.5)) / 5, y: bar.y + 20 });

  // The first visit builds a tab; later ones only show it.
  for (const index of [1, 3, 4, 0]) {
    // The round ends at 0, so the first measured tap, on slot 4, really changes the tab.
    await page.mouse.click(slot(index).x, slot(index).y);
    await page.waitForTimeout(1200);
  }
  const changes: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    changes.push(await changeTime(page, round % 2 === 0 ? slot(4) : slot(0)));
    await page.waitForTimeout(500);
  }
  print('another tab shows after a tap, median', percentile(changes, 0.5), 'ms');
  print('another tab shows after a tap, 99 of 100', percentile(changes, 0.99), 'ms');

  const frames = await dragFrames(page, slot(0), slot(4));
  print('frame time while the bubble is dragged, median', percentile(frames, 0.5), 'ms');
  print('frame time while the bubble is dragged, 99 of 100', percentile(frames, 0.99), 'ms');
  await browser.close();
  await server.close();
}

interface Point {
  x: number;
  y: number;
}

/** From the finger's leaving the bar to the first frame in which another pane takes touches. */
async function changeTime(page: Page, { x, y }: Point): Promise<number> {
  // This must be in place before the click. The promise comes back inside an object, because a
  // bare one would be awaited here, before anybody has clicked.
  const watch = await page.evaluateHandle(() => {
    const before = document.elementFromPoint(20, 20);
    const released = new Promise<number>((resolve) =>
      addEventListener('mouseup', ({ timeStamp }) => resolve(timeStamp), { once: true, capture: true }),
    );
    const time = released.then(async (start) => {
      for (;;) {
        await new Promise(requestAnimationFrame);
        // The event's timeStamp and performance.now() count from the same origin, so their
        // difference is the time since the release.
        if (document.elementFromPoint(20, 20) !== before) return performance.now() - start;
      }
    });
    return { time };
  });
  await page.mouse.click(x, y);
  return watch.evaluate(({ time }) => time);
}

async function dragFrames(page: Page, from: Point, to: Point): Promise<number[]> {
  await page.mouse.move(from.x, from.y);
  await page.mouse.down();
  // Not awaited yet: the frames are gathered while the mouse moves below.
  const frames = page.evaluate(async () => {
    const stamps: number[] = [];
    while (stamps.length < 60) stamps.push(await new Promise<number>(requestAnimationFrame));
    // 60 stamps give 59 times. After slice(1) the index points at the stamp before: the second
    // stamp minus the first, and so on.
    return stamps.slice(1).map((stamp, index) => stamp - (stamps[index] ?? 0));
  });
  // Three times there and back in 25 steps each are 150 moves of the finger.
  for (let round = 0; round < 3; round += 1) {
    await page.mouse.move(to.x, to.y, { steps: 25 });
    await page.mouse.move(from.x, from.y, { steps: 25 });
  }
  await page.mouse.up();
  return frames;
}

void main();
