// How evenly a list of two hundred people scrolls, with a profile ring around most of them.
import { join } from 'node:path';
import { startServer } from '../../tests/server';
import { percentile, print, sized } from '../figures';
import { openBrowser } from '../phone';

const SCROLLING_MS = sized(5_000, 500);
const STEP = 25;

async function main() {
  const server = await startServer({ web: join(__dirname, '..', '..', 'dist-gallery') });
  const browser = await openBrowser();
  const page = await browser.newPage({ viewport: { width: 390, height: 844 }, deviceScaleFactor: 2 });
  await page.goto(`${server.address}/?gallery=avatars`);
  const list = page.getByTestId('two hundred people');
  await list.scrollIntoViewIfNeeded();

  const frames = await list.evaluate(
    async (item, { during, step }) => {
      // The search covers the descendants of the marked element, not that element itself, and
      // takes the first one whose computed style scrolls.
      const scroller = Array.from(item.querySelectorAll('*')).find(
        (element) => getComputedStyle(element).overflowY === 'auto',
      );
      if (!scroller) throw new Error('the gallery has no list of people');
      const stamps = [await new Promise<number>(requestAnimationFrame)];
      // Each turn moves the list by one step and then waits for a frame, so the distance covered
      // depends on the frames delivered, while the duration does not.
      while ((stamps.at(-1) ?? 0) - (stamps[0] ?? 0) < during) {
        scroller.scrollTop += step;
        stamps.push(await new Promise<number>(requestAnimationFrame));
      }
      // Neighbouring stamps become durations: 0, 16, 33 gives 16 and 17, one value fewer than
      // there are stamps.
      return stamps.slice(1).map((stamp, index) => stamp - (stamps[index] ?? 0));
    },
    { during: SCROLLING_MS, step: STEP },
  );
  // The mean rate comes from the total time: 300 frames that add up to 5,000 ms give 60.
  print('frames a second', (1000 * frames.length) / frames.reduce((sum, each) => sum + each, 0), '');
  print('frame time, 99 of 100', percentile(frames, 0.99), 'ms');
  await browser.close();
  await server.close();
}

void main();
