// From a tap to the first sound, over a phone's network: a voice that was made ready before, and one that wasn't.
import type { Page } from '@playwright/test';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type * as Audio from '#/lib/voice/audio';
import { callsOf, upload } from '../../tests/app/calls';
import { bundle } from '../../tests/bundle';
import { startServer, type TestServer } from '../../tests/server';
import { percentile, print, sized } from '../figures';
import { AUTOPLAY, openBrowser } from '../phone';

/**
 * An almost empty page gets the app's audio module as a global and plays one recording again and
 * again, under a new address each time. The two series differ only in whether the module was told
 * of the address beforehand. Test and page work in step: the page announces that it listens, the
 * test clicks, and the page times itself from the click to the player's report.
 */
const ROOT = join(__dirname, '..', '..');
const TAPS = sized(20, 2);
const NETWORK = { offline: false, latency: 80, downloadThroughput: 500_000, uploadThroughput: 250_000 };

async function main() {
  const server = await startServer();
  const voice = await addressOfVoice(server);
  const browser = await openBrowser(AUTOPLAY);
  const page = await browser.newPage();
  // The page is served under the server's own address, so the recording comes from the same origin
  // as the page that plays it.
  await page.route(`${server.address}/`, (route) =>
    route.fulfill({ contentType: 'text/html', body: '<!doctype html><button>Play</button>' }),
  );
  await page.goto(server.address);
  const engine = { contents: "export * from '#/lib/voice/audio'", resolveDir: ROOT };
  await page.addScriptTag({ content: await bundle({ stdin: engine, globalName: 'audio' }) });
  // The slow network starts only after page and module have loaded, and so applies to the
  // recordings alone.
  await (await page.context().newCDPSession(page)).send('Network.emulateNetworkConditions', NETWORK);

  for (const ready of [true, false]) {
    const waits: number[] = [];
    // An address of its own for every tap: the browser keeps what it has loaded.
    for (let tap = 0; tap < TAPS; tap += 1)
      waits.push(await tapped(page, `${voice}&tap=${ready}${tap}`, ready));
    // The addresses end in true0, true1 and so on, then false0, false1, so the second series can't
    // profit from what the first one loaded.
    const name = ready ? 'a voice made ready' : 'a voice not loaded yet';
    print(`${name}: tap to sound, median`, percentile(waits, 0.5), 'ms');
    print(`${name}: tap to sound, longest`, Math.max(...waits), 'ms');
  }
  await browser.close();
  await server.close();
}

async function addressOfVoice(server: TestServer): Promise<string> {
  const speaker = await server.newAccount('Speaker');
  const voice = readFileSync(join(ROOT, 'server', 'demo', 'voices', 'breath.m4a'));
  const media_id = await upload(server, speaker, 'audio/mp4', voice);
  const { key } = await callsOf(server, speaker)('/media/key', {});
  return `${server.address}/media/${media_id}?k=${key}`;
}

async function tapped(page: Page, uri: string, ready: boolean): Promise<number> {
  // Left pending on purpose: it resolves only after the click that this function makes further
  // down.
  const wait = page.evaluate(
    async ([address, isReady]) => {
      const { audio } = window as unknown as { audio: typeof Audio };
      if (isReady) audio.preloadUri(address);
      // Both kinds wait the same second; for a voice made ready, it is the time it has to load.
      await new Promise((resolve) => setTimeout(resolve, 1_000));
      // The title is the sign for the test to click. The listener is added in the same
      // uninterrupted step, so a test that sees the title can't click too early.
      document.title = address;
      await new Promise((resolve) => document.body.addEventListener('click', resolve, { once: true }));
      const start = performance.now();
      return new Promise<number>((resolve) => {
        void audio.playUri(address, ({ playing, isLoaded }) => {
          // The player may report many times; the first report that is both loaded and playing
          // settles the promise, and later ones change nothing.
          if (playing && isLoaded) resolve(performance.now() - start);
        });
      });
    },
    [uri, ready] as const,
  );
  // Each tap has its own address, so a title left by the tap before can't be taken for this one's.
  await page.waitForFunction((address) => document.title === address, uri);
  await page.getByRole('button', { name: 'Play' }).click();
  return wait;
}

void main();
