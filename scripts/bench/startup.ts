// From the start of the page to the first paint and to an app that takes touches, for somebody who is signed in,
// on a processor four times slower than this one.
import type { Browser } from '@playwright/test';
import { join } from 'node:path';
import type { SessionReply } from '#/contract/auth';
import { startServer } from '../../tests/server';
import { percentile, print, sized } from '../figures';
import { openBrowser } from '../phone';

const DIST = join(__dirname, '..', '..', 'dist');
const RUNS = sized(7, 1);
const SLOWER = 4;

async function main() {
  const server = await startServer({ web: DIST });
  const account = await server.newAccount('Nora');
  const browser = await openBrowser();
  const starts = [];
  for (let run = 0; run < RUNS; run += 1) starts.push(await start(browser, server.address, account));
  print(
    'first paint, median',
    percentile(
      starts.map(({ painted }) => painted),
      0.5,
    ),
    'ms',
  );
  print(
    'usable shell, median',
    percentile(
      starts.map(({ usable }) => usable),
      0.5,
    ),
    'ms',
  );
  await browser.close();
  await server.close();
}

async function start(browser: Browser, address: string, account: SessionReply) {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 } });
  const page = await context.newPage();
  // The first visit stores the session and fills the browser's cache, as on any later day.
  await page.goto(address);
  await page.evaluate((session) => localStorage.setItem('morvex.session', JSON.stringify(session)), account);
  await page.reload();
  await page.getByTestId('intro').waitFor({ state: 'detached' });

  const processor = await context.newCDPSession(page);
  await processor.send('Emulation.setCPUThrottlingRate', { rate: SLOWER });
  await page.reload({ waitUntil: 'commit' });
  const usable = await page.waitForFunction(() => {
    const drawn = document.getElementById('root')?.firstElementChild;
    return drawn && !document.querySelector('[data-testid=intro]') && performance.now();
  });
  const times = {
    painted: await page.evaluate(
      () => performance.getEntriesByName('first-contentful-paint')[0]?.startTime ?? NaN,
    ),
    usable: Number(await usable.jsonValue()),
  };
  await context.close();
  return times;
}

void main();
