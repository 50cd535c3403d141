// The home feed with 500 voices: what it shows before the network answers, how soon a tapped voice is heard,
// and how evenly the list scrolls while one plays.
import type { Browser, BrowserContext, Page } from '@playwright/test';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { SessionReply } from '#/contract/auth';
import { callsOf, upload } from '../../tests/app/calls';
import { startServer, type TestServer } from '../../tests/server';
import { percentile, print, printFrames, sized } from '../figures';
import { AUTOPLAY, frameTimes, openBrowser, signedInPhone } from '../phone';

const ROOT = join(__dirname, '..', '..');
const POSTS = sized(500, 30);
const STARTS = sized(5, 1);
const TAPS = sized(10, 1);
const SCROLLS = sized(10, 1);

async function main() {
  const server = await startServer({ web: join(ROOT, 'dist') });
  await fill(server, await server.newAccount('Speaker'));
  const browser = await openBrowser(AUTOPLAY);
  const context = await open(browser, server, await server.newAccount('Listener'));
  const page = await context.newPage();
  await page.goto(server.address);
  await page.getByLabel('Waveform').first().waitFor();
  // The list is put away for the next start a moment after it came.
  await page.waitForFunction(() => localStorage.getItem('tv.snap.v1')?.includes('Voice '));

  const starts: number[] = [];
  for (let start = 0; start < STARTS; start += 1) starts.push(await startWithoutAnswer(page));
  print('from the start of the page to the first voices, median', percentile(starts, 0.5), 'ms');

  const waits: number[] = [];
  for (let tap = 0; tap < TAPS; tap += 1) waits.push(await tapToSound(page));
  print('from a tap to the sound, median', percentile(waits, 0.5), 'ms');
  print('from a tap to the sound, longest', Math.max(...waits), 'ms');

  await page.reload();
  const frames = await scrollFullList(context, page);
  printFrames('scrolling', frames);
  await browser.close();
  await server.close();
}

async function fill(server: TestServer, speaker: SessionReply): Promise<void> {
  const voice = readFileSync(join(ROOT, 'server', 'demo', 'voices', 'breath.m4a'));
  const audio_ref = await upload(server, speaker, 'audio/mp4', voice);
  const call = callsOf(server, speaker);
  for (let post = 1; post <= POSTS; post += 1) {
    await call('/posts/create', { caption: `Voice ${post}`, topic: '', duration_s: 12, audio_ref });
  }
  server.app.db.run('UPDATE voice_posts SET ready_at = created_at');
}

/** A phone that remembers when it was tapped last, and when a sound began after that. */
async function open(browser: Browser, server: TestServer, session: SessionReply): Promise<BrowserContext> {
  const context = await signedInPhone(browser, server, session);
  await context.addInitScript(() => {
    const times = { tapped: 0, heard: 0 };
    Object.assign(window, { times });
    addEventListener('click', () => Object.assign(times, { tapped: performance.now(), heard: 0 }), true);
    const play = HTMLMediaElement.prototype.play;
    HTMLMediaElement.prototype.play = function () {
      this.addEventListener('playing', () => (times.heard ||= performance.now()), { once: true });
      return play.call(this);
    };
  });
  return context;
}

async function startWithoutAnswer(page: Page): Promise<number> {
  await page.route('**/feed', () => undefined);
  await page.reload({ waitUntil: 'commit' });
  const shown = await page.waitForFunction(
    () => document.querySelector('[aria-label=Waveform]') && performance.now(),
  );
  await page.unroute('**/feed');
  return Number(await shown.jsonValue());
}

async function tapToSound(page: Page): Promise<number> {
  await page.mouse.move(200, 500);
  await page.mouse.wheel(0, 300);
  // The player of a voice on screen is made ready ahead of the tap.
  await page.waitForTimeout(1_000);
  const buttons = await page.getByRole('button', { name: 'Play', exact: true }).all();
  for (const button of buttons) {
    const box = await button.boundingBox();
    if (!box || box.y < 100 || box.y > 600) continue;
    await page.mouse.click(box.x + box.width / 2, box.y + box.height / 2);
    const wait = await page.waitForFunction(() => {
      const { tapped, heard } = (window as unknown as { times: { tapped: number; heard: number } }).times;
      return heard > 0 && heard - tapped;
    });
    return Number(await wait.jsonValue());
  }
  throw new Error('no voice is on screen');
}

/** Brings all voices into the list, then moves a few screens at a time with a new voice playing each time. */
async function scrollFullList(context: BrowserContext, page: Page): Promise<number[]> {
  // A browser that is busy from the first moment on draws no more than the first rows.
  await page.getByLabel('Waveform').nth(5).waitFor();
  await page.mouse.move(200, 500);
  while (!(await page.getByText("You're all caught up").isVisible())) {
    await page.mouse.wheel(0, 5_000);
    await page.waitForTimeout(50);
  }
  const finger = await context.newCDPSession(page);
  const frames: number[] = [];
  for (let scroll = 0; scroll < SCROLLS; scroll += 1) {
    await page.mouse.wheel(0, -8_000);
    await tapToSound(page);
    const times = frameTimes(page, 1_000);
    await finger.send('Input.synthesizeScrollGesture', {
      ...{ x: 200, y: 300, yDistance: 2_400, speed: 2_000, gestureSourceType: 'touch' },
    });
    frames.push(...(await times));
  }
  return frames;
}

void main();
