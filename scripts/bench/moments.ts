// The Moments feed with 100 videos: how soon the one in sight plays, that it plays alone, how evenly the list scrolls,
// and whether memory stays flat however long that goes on.
import type { Page } from '@playwright/test';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { SessionReply } from '#/contract/auth';
import { callsOf, upload } from '../../tests/app/calls';
import { swipe } from '../../tests/app/touch';
import { startServer, type TestServer } from '../../tests/server';
import { percentile, print, printFrames, sized } from '../figures';
import { AUTOPLAY, openBrowser, signedInPhone } from '../phone';

const ROOT = join(__dirname, '..', '..');
const POSTS = sized(100, 6);
const SWIPES = sized(40, 3);
const REST_MS = sized(700, 300);
/** Through all videos and back. */
const ROUNDS = sized(2, 1);

/** What the page notes at each frame. */
interface Seen {
  frames: number[];
  /** From most of a card in sight until its video moves. */
  waits: number[];
  mostPlaying: number;
  mostVideos: number;
}

async function main() {
  const server = await startServer({ web: join(ROOT, 'dist') });
  await fill(server, await server.newAccount('Filmer'));
  const session = await server.newAccount('Watcher');
  const browser = await openBrowser(AUTOPLAY);
  const context = await signedInPhone(browser, server, session);
  const page = await context.newPage();
  await page.goto(server.address);
  const video = page.getByRole('button', { name: /^Open the video/ }).first();
  // A key that is pressed while the app still starts may be lost.
  for (let tries = 0; tries < 10 && !(await video.isVisible()); tries += 1) {
    await page.getByRole('tab', { name: 'Moments' }).press('Enter');
    await page.waitForTimeout(2_000);
  }
  await video.waitFor();
  await watch(page);

  for (let move = 0; move < SWIPES; move += 1) {
    await swipe(page, { x: 200, y: 620 }, { x: 200, y: 200 });
    await page.waitForTimeout(REST_MS);
  }
  const seen = await page.evaluate(() => (window as unknown as { seen: Seen }).seen);
  print('from a video in sight to its first movement, median', percentile(seen.waits, 0.5), 'ms');
  print('from a video in sight to its first movement, 9 of 10', percentile(seen.waits, 0.9), 'ms');
  print('videos that play at once, most', seen.mostPlaying, '');
  print('videos that are loaded at once, most', seen.mostVideos, '');
  printFrames('scrolling', seen.frames);
  await scrollLong(page);
  await browser.close();
  await server.close();
}

/** The first round loads all there is. What is gained after it is the browser's own notes, and hardly grows. */
async function scrollLong(page: Page): Promise<void> {
  await throughAll(page);
  const before = await inMemory(page);
  let cards = 0;
  for (let round = 0; round < ROUNDS; round += 1) cards += await throughAll(page);
  const after = await inMemory(page);
  print(`memory after ${cards} more cards`, after.JSHeapUsedSize! / 1e6, 'MB');
  print('memory gained by them', (after.JSHeapUsedSize! - before.JSHeapUsedSize!) / 1e6, 'MB');
  print('parts of the page gained', after.Nodes! - before.Nodes!, '');
  print('listeners gained', after.JSEventListeners! - before.JSEventListeners!, '');
}

/** Down to the last card and up again. Answers how many cards went by. */
function throughAll(page: Page): Promise<number> {
  return page.evaluate(async () => {
    let list = document.querySelector('[aria-label^="Open the video"]')!.parentElement!;
    while (getComputedStyle(list).overflowY !== 'auto') list = list.parentElement!;
    let cards = 0;
    for (const way of [1, -1]) {
      for (let before = NaN; before !== list.scrollTop; cards += 1) {
        before = list.scrollTop;
        list.scrollTop += way * 700;
        await new Promise((resolve) => setTimeout(resolve, 80));
      }
    }
    return cards;
  });
}

async function inMemory(page: Page): Promise<Record<string, number>> {
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Performance.enable');
  await devtools.send('HeapProfiler.collectGarbage');
  const { metrics } = await devtools.send('Performance.getMetrics');
  await devtools.detach();
  return Object.fromEntries(metrics.map(({ name, value }) => [name, value]));
}

async function fill(server: TestServer, filmer: SessionReply): Promise<void> {
  const call = callsOf(server, filmer);
  const file = readFileSync(join(ROOT, 'server', 'demo', 'pictures', 'sea.mp4'));
  for (let post = 1; post <= POSTS; post += 1) {
    const media_ref = await upload(server, filmer, 'video/mp4', file);
    const media = { media_kind: 'video', media_ref, duration_s: 5 } as const;
    await call('/visual/create', { ...media, caption: `Video ${post}`, tags: [], edit: null });
  }
}

/** Goes on for as long as the page is there. */
function watch(page: Page): Promise<void> {
  return page.evaluate(() => {
    const seen: Seen = { frames: [], waits: [], mostPlaying: 0, mostVideos: 0 };
    Object.assign(window, { seen });
    void (async () => {
      let before = performance.now();
      let focus: Element | undefined;
      let since: number | null = null;
      for (;;) {
        const now = await new Promise<number>(requestAnimationFrame);
        seen.frames.push(now - before);
        before = now;
        const videos = [...document.querySelectorAll('video')];
        const playing = videos.filter((video) => !video.paused);
        seen.mostPlaying = Math.max(seen.mostPlaying, playing.length);
        seen.mostVideos = Math.max(seen.mostVideos, videos.length);
        const card = [...document.querySelectorAll('[aria-label^="Open the video"]')].find((each) => {
          const { top, bottom, height } = each.getBoundingClientRect();
          return Math.min(bottom, innerHeight) - Math.max(top, 0) >= 0.75 * height;
        });
        if (card !== focus) [focus, since] = [card, now];
        if (since === null || !playing.some((video) => card?.contains(video) && video.currentTime > 0))
          continue;
        seen.waits.push(now - since);
        since = null;
      }
    })();
  });
}

void main();
