// How evenly a sheet moves over a page with a long list, in the browser.
import type { Page } from '@playwright/test';
import { join } from 'node:path';
import { startServer } from '../../tests/server';
import { percentile, print, sized } from '../figures';
import { frameTimes, openBrowser } from '../phone';

const ROUNDS = sized(10, 1);
const MOVING_MS = 400;

async function main() {
  const server = await startServer({ web: join(__dirname, '..', '..', 'dist-gallery') });
  const browser = await openBrowser();
  const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
  await page.goto(`${server.address}/?gallery=sheets`);
  for (const name of ['Menu', 'Bottom sheet', 'Comments']) {
    const frames: number[] = [];
    const opener = await page.getByRole('button', { name, exact: true }).first().boundingBox();
    if (!opener) throw new Error(`the gallery has no "${name}"`);
    for (let round = 0; round < ROUNDS; round += 1) {
      frames.push(...(await framesOf(page, () => page.mouse.click(opener.x + 20, opener.y + 20))));
      frames.push(...(await framesOf(page, () => page.keyboard.press('Escape'))));
    }
    print(`${name}: frame time, median`, percentile(frames, 0.5), 'ms');
    print(`${name}: frame time, 99 of 100`, percentile(frames, 0.99), 'ms');
  }
  await browser.close();
  await server.close();
}

/** While something comes or goes: from just before it is asked for until it rests. */
async function framesOf(page: Page, ask: () => Promise<void>): Promise<number[]> {
  const times = frameTimes(page, MOVING_MS);
  await ask();
  return times;
}

void main();
