// A chat with the fullest scene behind it, on a processor slowed 4 times: how evenly its messages scroll.
import { chromium } from '@playwright/test';
import { join } from 'node:path';
import { startServer } from '../../tests/server';
import { percentile, print } from '../figures';

const SLOWED = 4;
const SCROLLS = 60;

async function main() {
  const server = await startServer({ web: join(__dirname, '..', '..', 'dist-gallery') });
  const browser = await chromium.launch({ executablePath: process.env.KIVO_CHROMIUM || undefined });
  const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
  await page.goto(`${server.address}/?gallery=scenes`);
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  await button('Snowy Cabin').click();
  const list = await page.getByTestId('messages').boundingBox();
  if (!list) throw new Error('the chat has no messages');
  await page.mouse.move(list.x + 100, list.y + 300);
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWED });
  await page.waitForTimeout(2000);

  for (const behind of ['with a scene', 'without']) {
    if (behind === 'without') await button('Close').click();
    const frames = page.evaluate(async (count) => {
      const stamps: number[] = [];
      while (stamps.length < count * 4) stamps.push(await new Promise<number>(requestAnimationFrame));
      return stamps.slice(1).map((stamp, index) => stamp - (stamps[index] ?? 0));
    }, SCROLLS);
    for (let step = 0; step < SCROLLS; step += 1) await page.mouse.wheel(0, step < SCROLLS / 2 ? 40 : -40);
    const times = await frames;
    const perSecond = (times.length * 1000) / times.reduce((sum, time) => sum + time, 0);
    print(`a scrolling chat ${behind}: frames a second`, perSecond, '');
    print(`a scrolling chat ${behind}: frame time, 99 of 100`, percentile(times, 0.99), 'ms');
  }
  await browser.close();
  await server.close();
}

void main();
