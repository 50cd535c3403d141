// The Moments feed with 100 videos: how soon the one in sight plays, that it plays alone, and how evenly the list scrolls.
import { chromium, type Page } from '@playwright/test';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { SessionReply } from '#/contract/auth';
import type { UploadReply } from '#/contract/media';
import { swipe } from '../../tests/app/touch';
import { startServer, type TestServer } from '../../tests/server';
import { percentile, print, sized } from '../figures';

const ROOT = join(__dirname, '..', '..');
const POSTS = sized(100, 6);
const SWIPES = sized(40, 3);
const REST_MS = sized(700, 300);
const FRAME_MS = 1000 / 60;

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
  const browser = await chromium.launch({
    executablePath: process.env.KIVO_CHROMIUM || undefined,
    args: ['--autoplay-policy=no-user-gesture-required'],
  });
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true });
  await context.addInitScript((stored) => {
    localStorage.setItem('morvex.session', JSON.stringify(stored));
    localStorage.setItem('morvex.accounts', JSON.stringify([stored]));
  }, session);
  const page = await context.newPage();
  await page.goto(server.address);
  const video = page.getByRole('button', { name: 'Open the video' }).first();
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
  print('scrolling: frame time, 99 of 100', percentile(seen.frames, 0.99), 'ms');
  const dropped = seen.frames.filter((time) => time > 1.5 * FRAME_MS).length;
  print('scrolling: frames dropped of 100', (100 * dropped) / seen.frames.length, '');
  await browser.close();
  await server.close();
}

async function fill(server: TestServer, { token }: SessionReply): Promise<void> {
  const file = readFileSync(join(ROOT, 'server', 'demo', 'pictures', 'sea.mp4'));
  const headers = {
    'x-auth-token': token,
    'x-media-type': 'video/mp4',
    'content-type': 'application/octet-stream',
  };
  for (let post = 1; post <= POSTS; post += 1) {
    const upload = await server.app.fastify.inject({
      method: 'POST',
      url: '/media/upload',
      headers,
      payload: file,
    });
    const { media_id } = upload.json<UploadReply>();
    const media = { media_kind: 'video', media_ref: media_id, duration_s: 5 };
    const payload = { token, ...media, caption: `Video ${post}`, tags: [], edit: null };
    const made = await server.app.fastify.inject({ method: 'POST', url: '/visual/create', payload });
    if (made.statusCode !== 200) throw new Error(made.body);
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
        const card = [...document.querySelectorAll('[aria-label="Open the video"]')].find((each) => {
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
