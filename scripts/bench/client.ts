// The browser client: what is downloaded, and how soon something is on the screen.
import { readdirSync, readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import { startServer } from '../../tests/server';
import { percentile, print, sized } from '../figures';
import { openBrowser } from '../phone';

const DIST = join(__dirname, '..', '..', 'dist');
const RUNS = sized(10, 1);

async function main() {
  // The recursive listing gives paths relative to DIST, which is why they are joined to it again
  // before reading.
  const scripts = readdirSync(DIST, { recursive: true, encoding: 'utf8' }).filter((name) =>
    name.endsWith('.js'),
  );
  // Adds up whatever number of bytes it is told to take from a file and turns the sum into KB.
  // Compressed sizes are therefore sums of files packed one by one, not of one archive.
  const size = (of: (path: string) => number) =>
    scripts.reduce((sum, name) => sum + of(join(DIST, name)), 0) / 1024;
  print(
    'scripts',
    size((path) => statSync(path).size),
    'KB',
  );
  print(
    'scripts, compressed',
    size((path) => gzipSync(readFileSync(path)).length),
    'KB',
  );

  const server = await startServer({ web: DIST });
  const browser = await openBrowser();
  const paints: number[] = [];
  for (let run = 0; run < RUNS; run += 1) {
    // A page opened straight from the browser gets a context of its own, so no run finds files
    // cached by an earlier one.
    const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
    await page.goto(server.address);
    const painted = await page.evaluate(
      () =>
        new Promise<number>((resolve) => {
          // The paint may have happened before this observer exists. With buffered set, earlier
          // entries are delivered too; without it the promise could wait forever. The startTime
          // counts from the start of the navigation.
          new PerformanceObserver((list) => {
            const first = list.getEntriesByName('first-contentful-paint')[0];
            if (first) resolve(first.startTime);
          }).observe({ type: 'paint', buffered: true });
        }),
    );
    paints.push(painted);
    await page.close();
  }
  print('first paint with content, median', percentile(paints, 0.5), 'ms');
  await browser.close();
  await server.close();
}

void main();
