// A chat with the fullest scene behind it, on a processor slowed 4 times: how many frames a second reach the screen while
// a finger scrolls its messages.
import { join } from 'node:path';
import { startServer } from '../../tests/server';
import { print } from '../figures';
import { openBrowser } from '../phone';

const SLOWED = 4;
const DRAWN = 'ProxyImpl::ScheduledActionDraw';

async function main() {
  const server = await startServer({ web: join(__dirname, '..', '..', 'dist-gallery') });
  const browser = await openBrowser();
  const page = await browser.newPage({ viewport: { width: 390, height: 844 }, hasTouch: true });
  await page.goto(`${server.address}/?gallery=scenes`);
  await page.getByRole('button', { name: 'Snowy Cabin', exact: true }).click();
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWED });
  await page.waitForTimeout(2000);

  // The browser scrolls beside the page's own work, so the page can't count these frames.
  await browser.startTracing(page, { categories: ['cc'] });
  for (const yDistance of [-1500, 1500]) {
    const gesture = { x: 200, y: 500, yDistance, speed: 900, gestureSourceType: 'touch' } as const;
    await devtools.send('Input.synthesizeScrollGesture', gesture);
  }
  const { traceEvents } = JSON.parse((await browser.stopTracing()).toString()) as {
    traceEvents: { name: string; ts: number }[];
  };
  const times = traceEvents.filter(({ name }) => name === DRAWN).map(({ ts }) => ts / 1e6);
  print(
    'a chat scrolls over a scene: frames a second',
    times.length / (Math.max(...times) - Math.min(...times)),
    '',
  );
  await browser.close();
  await server.close();
}

void main();
