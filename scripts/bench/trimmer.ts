// Trimming a video of 60 seconds: how soon its strip has all its pictures. It takes ffmpeg, which makes the video.
import type { Page } from '@playwright/test';
import { execFileSync } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { startServer } from '../../tests/server';
import { percentile, print, sized } from '../figures';
import { AUTOPLAY, openBrowser, signedInPhone } from '../phone';

const ROOT = join(__dirname, '..', '..');
const SECONDS = sized(60, 4);
const TRIES = sized(5, 1);
/**
 * First the file's name, whose ending decides the container, then what follows -c:v on ffmpeg's
 * command line.
 */
const FILMS = {
  'H.264': ['film.mp4', 'libx264', '-preset', 'veryfast', '-pix_fmt', 'yuv420p'],
  VP9: ['film.webm', 'libvpx-vp9', '-deadline', 'realtime', '-cpu-used', '8', '-b:v', '4M'],
} as const;

async function main() {
  const folder = mkdtempSync(join(tmpdir(), 'kivo-films-'));
  const server = await startServer({ web: join(ROOT, 'dist') });
  const browser = await openBrowser(AUTOPLAY);
  try {
    const context = await signedInPhone(browser, server, await server.newAccount('Filmer'));
    const page = await context.newPage();
    await page.goto(server.address);
    await page.getByRole('button', { name: 'Create', exact: true }).click();
    await page.getByRole('button', { name: /^Moment/ }).click();
    for (const [kind, [name, ...coded]] of Object.entries(FILMS)) {
      const film = join(folder, name);
      // ffmpeg draws the film itself, so no file is needed: 60 seconds at 30 frames are 1800
      // pictures.
      const pictures = `testsrc2=size=1280x720:rate=30:duration=${SECONDS}`;
      execFileSync('ffmpeg', ['-v', 'error', '-f', 'lavfi', '-i', pictures, '-c:v', ...coded, film]);
      // Waiting begins before the click that opens the chooser, else its event could be missed.
      const chooser = page.waitForEvent('filechooser');
      await page.getByRole('button', { name: /^(Choose from gallery|Gallery$)/ }).click();
      await (await chooser).setFiles(film);
      const waits: number[][] = [];
      for (let opened = 0; opened < TRIES; opened += 1) waits.push(await trim(page));
      // Takes the same place from each try: 0 is the first picture, -1 the last. With last
      // pictures at 300, 280 and 350 ms the median is 300.
      const median = (at: number) =>
        percentile(
          waits.map((pictureWaits) => pictureWaits.at(at)!),
          0.5,
        );
      print(`${kind}: from "Trim" to the first picture, median`, median(0), 'ms');
      print(`${kind}: from "Trim" to the last picture, median`, median(-1), 'ms');
    }
  } finally {
    await browser.close();
    await server.close();
    rmSync(folder, { recursive: true });
  }
}

/** When each picture of the strip came. */
async function trim(page: Page): Promise<number[]> {
  const button = page.getByRole('button', { name: 'Trim', exact: true });
  await button.waitFor();
  // Begun before the click and awaited after it, so that the page's own listener sets the start.
  const waits = page.evaluate(async () => {
    await new Promise((resolve) =>
      document.addEventListener('click', resolve, { once: true, capture: true }),
    );
    const start = performance.now();
    const seen = new Map<string, number>();
    // Goes on while the strip is empty or shows some picture more than once: [a, a, b] has two
    // different ones among three and continues, [a, b, c] ends it.
    for (let strip: string[] = []; strip.length === 0 || new Set(strip).size < strip.length;) {
      await new Promise(requestAnimationFrame);
      const pictures = document.querySelectorAll<HTMLImageElement>('img[src^="data:image/jpeg"]');
      strip = [...pictures].map(({ src }) => src);
      // The strip shows them twice: dim beneath its clips, and in them.
      strip = strip.slice(strip.length / 2);
      // Only the first sight of a picture counts. A Map keeps the order of insertion, so the times
      // returned rise from the first picture to the last.
      for (const src of strip) if (!seen.has(src)) seen.set(src, performance.now() - start);
    }
    return [...seen.values()];
  });
  await button.click();
  const each = await waits;
  // Closed again, so that the next try can open it anew from the same button.
  await page.getByRole('button', { name: 'Close the trimmer' }).click();
  return each;
}

void main();
