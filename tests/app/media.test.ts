import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { bundle } from '../bundle';
import { expect, test as base } from './fixtures';

const FILES = join(__dirname, 'media');
const ADDRESS = 'http://localhost:8999';
const TYPES: Record<string, string> = { mp4: 'video/mp4', webm: 'video/webm', jpg: 'image/jpeg' };

let script: Promise<string> | undefined;

/** A page with nothing but the app's media modules. */
const test = base.extend<{ bench: Page }>({
  bench: async ({ page }, provide) => {
    await page.route(`${ADDRESS}/**`, (route) => {
      const name = new URL(route.request().url()).pathname.slice(1);
      if (!name)
        return route.fulfill({ contentType: 'text/html', body: '<!doctype html><div id="root"></div>' });
      const contentType = TYPES[name.split('.').pop()!];
      return contentType
        ? route.fulfill({ contentType, path: join(FILES, name) })
        : route.fulfill({ status: 404 });
    });
    await page.goto(ADDRESS);
    await page.addScriptTag({
      content: await (script ??= bundle({ entryPoints: [join(FILES, 'page.ts')] })),
    });
    await provide(page);
  },
});

test('a recording has a level while it runs, and plays back with its length', async ({ bench }) => {
  const { levels, take, type, end } = await bench.evaluate(async () => {
    const { HIGH_QUALITY, askMicPermission, createRecorder, createSound, wait } = window.media;
    if (!(await askMicPermission())) throw new Error('no microphone');
    const recorder = createRecorder({ ...HIGH_QUALITY, numberOfChannels: 1, isMeteringEnabled: true });
    await recorder.prepare();
    await recorder.record();
    const levels: number[] = [];
    for (let i = 0; i < 30; i += 1) {
      await wait(70);
      levels.push(recorder.status().metering!);
    }
    const take = (await recorder.stop())!;
    const { type } = await (await fetch(take.uri)).blob();
    const sound = createSound(take.uri);
    const end = await new Promise<{ currentTime: number }>((resolve) => {
      sound.onStatus((status) => status.didJustFinish && resolve(status));
      sound.play();
    });
    return { levels, take, type, end };
  });
  expect(Math.max(...levels)).toBeGreaterThan(-20);
  expect(Math.min(...levels)).toBeLessThan(-40);
  expect(take.mimeType).toBe(type);
  expect(end.currentTime).toBeGreaterThan(1.9);
  expect(end.currentTime).toBeLessThan(3);
});

test('a recording that is stopped while the microphone opens records nothing', async ({ bench }) => {
  const result = await bench.evaluate(async () => {
    const recorder = window.media.createRecorder(window.media.HIGH_QUALITY);
    await recorder.prepare();
    const started = recorder.record();
    const take = await recorder.stop();
    await started;
    return { take, status: recorder.status() };
  });
  expect(result).toEqual({ take: null, status: { canRecord: false, isRecording: false, seconds: 0 } });
});

for (const [file, type] of [
  ['h264.mp4', 'video/mp4; codecs="avc1.42E01E, mp4a.40.2"'],
  ['vp9.webm', 'video/webm; codecs="vp9, opus"'],
] as const) {
  test(`${file} plays before it is shown, moves between surfaces and tells every round`, async ({
    bench,
  }) => {
    const plays = await bench.evaluate(
      (wanted) => document.createElement('video').canPlayType(wanted) !== '',
      type,
    );
    test.skip(!plays, 'this browser lacks the codec');
    const seen = await bench.evaluate(async (name) => {
      const { createElement, createVideoPlayer, show, VideoSurface, wait } = window.media;
      const player = createVideoPlayer(URL.createObjectURL(await (await fetch(name)).blob()));
      const told: string[] = [];
      player.on('playToEnd', () => told.push('end'));
      player.loop = true;
      player.play();
      while (player.currentTime < 0.25) await wait(50);
      const unseen = { playing: player.playing, position: player.currentTime, duration: player.duration };

      const surface = (key: string, width: number) =>
        createElement(VideoSurface, {
          key,
          player,
          style: { width, height: 90 },
          onFirstFrame: () => told.push(`${key} drawn`),
        });
      const widths: (number | undefined)[] = [];
      const measure = async () => {
        const drawn = () => told.filter((event) => event !== 'end').length;
        while (drawn() <= widths.length) await wait(50);
        widths.push(document.querySelector('video')?.getBoundingClientRect().width);
      };
      show(surface('first', 160));
      await measure();
      show(surface('first', 160), surface('second', 200));
      await measure();
      show(surface('first', 160));
      await measure();
      show();
      const rounds = () => told.filter((event) => event === 'end').length;
      while (rounds() < 2) await wait(50);
      player.loop = false;
      const stillPlaying = player.playing;
      while (player.playing) await wait(50);
      const frames = await player.frames([0.1, 1.2], 80);
      player.release();
      return {
        unseen,
        widths,
        drawn: told.filter((event) => event !== 'end'),
        stillPlaying,
        frames,
        rounds: rounds(),
      };
    }, file);
    expect(seen.unseen.playing).toBe(true);
    expect(seen.unseen.position).toBeGreaterThan(0.2);
    expect(seen.unseen.duration).toBeCloseTo(1.5, 1);
    expect(seen.widths).toEqual([160, 200, 160]);
    expect(seen.drawn).toEqual(['first drawn', 'second drawn', 'first drawn']);
    expect(seen.stillPlaying).toBe(true);
    expect(seen.frames.map(({ width, height }) => [width, height])).toEqual([
      [80, 45],
      [80, 45],
    ]);
    expect(seen.frames[0]).not.toEqual(seen.frames[1]);
    // Two rounds that another one followed, and the last one.
    expect(seen.rounds).toBe(3);
  });
}

test('picked files come in their order, with sizes in pixels and lengths in milliseconds', async ({
  bench,
}) => {
  const pick = async (options: object, names: string[]) => {
    const chooser = bench.waitForEvent('filechooser');
    const files = bench.evaluate((wanted) => window.media.openLibrary(wanted), options);
    await (await chooser).setFiles(names.map((name) => join(FILES, name)));
    return files;
  };
  const several = await pick({ kinds: ['images', 'videos'], quality: 0.7, limit: 2 }, [
    'vp9.webm',
    'photo.jpg',
    'photo.jpg',
  ]);
  expect(several).toMatchObject([
    { type: 'video', width: 160, height: 90, fileSize: readFileSync(join(FILES, 'vp9.webm')).length },
    { type: 'image', width: 320, height: 240, mimeType: 'image/jpeg' },
  ]);
  expect(several![0]!.duration).toBeGreaterThan(1400);
  expect(several![0]!.duration).toBeLessThan(1600);

  const [square] = (await pick({ aspect: [1, 1], base64: true }, ['photo.jpg']))!;
  expect(square).toMatchObject({ width: 240, height: 240 });
  expect(Buffer.from(square!.base64!, 'base64').subarray(0, 2).toString('hex')).toBe('ffd8');

  const chooser = bench.waitForEvent('filechooser');
  const shown = bench.evaluate(() => window.media.openLibrary({}));
  // Not every browser and phone knows this kind.
  const dot = Buffer.from(
    'Qk06AAAAAAAAADYAAAAoAAAAAQAAAAEAAAABABgAAAAAAAQAAAATCwAAEwsAAAAAAAAAAAAAIEDAAA==',
    'base64',
  );
  await (await chooser).setFiles({ name: 'dot.bmp', mimeType: 'image/bmp', buffer: dot });
  expect(await shown).toMatchObject([{ width: 1, height: 1, mimeType: 'image/jpeg' }]);

  const unknown = bench.waitForEvent('filechooser');
  const heic = bench.evaluate(() => window.media.openLibrary({}));
  const buffer = Buffer.from('\0\0\0\x18ftypheic');
  await (await unknown).setFiles({ name: 'phone.heic', mimeType: 'image/heic', buffer });
  expect(await heic).toMatchObject([{ width: 0, unreadable: true }]);

  const another = bench.waitForEvent('filechooser');
  const nothing = bench.evaluate(() => window.media.openLibrary({}));
  await another;
  await bench.locator('input[type=file]').dispatchEvent('cancel');
  expect(await nothing).toBeNull();
});

test('a picture known under its key is not loaded again when its address changes', async ({ bench }) => {
  const requests: string[] = [];
  bench.on('request', (request) => requests.push(request.url()));
  await bench.evaluate(async () => {
    const { createElement, PictureView, prefetchPicture, show, wait } = window.media;
    await prefetchPicture({ uri: '/photo.jpg?k=old', cacheKey: '/photo.jpg' });
    const source = { uri: '/photo.jpg?k=new', cacheKey: '/photo.jpg' };
    show(createElement(PictureView, { source, style: { width: 100, height: 100 } }));
    await wait(200);
  });
  expect(requests).toEqual([`${ADDRESS}/photo.jpg?k=old`]);
  const failure = bench.evaluate(() => window.media.prefetchPicture({ uri: '/gone' }));
  await expect(failure).rejects.toThrow();
});

test('two ends of a call see and hear each other, also after the camera was turned', async ({ bench }) => {
  const seen = await bench.evaluate(async () => {
    const { createElement, flipCamera, rtc, show, StreamView, wait } = window.media;
    const { PeerConnection, getUserMedia } = rtc!;
    const [caller, callee] = [new PeerConnection(), new PeerConnection()];
    caller.addEventListener(
      'icecandidate',
      ({ candidate }) => candidate && void callee.addIceCandidate(candidate),
    );
    callee.addEventListener(
      'icecandidate',
      ({ candidate }) => candidate && void caller.addIceCandidate(candidate),
    );
    const arrived = new Promise<MediaStream>((resolve) =>
      callee.addEventListener('track', ({ streams }) => resolve(streams[0]!)),
    );
    const stream = await getUserMedia({ audio: true, video: true });
    stream.getTracks().forEach((track) => caller.addTrack(track, stream));
    await caller.setLocalDescription(await caller.createOffer());
    await callee.setRemoteDescription(caller.localDescription!);
    await callee.setLocalDescription(await callee.createAnswer());
    await caller.setRemoteDescription(callee.localDescription!);
    show(createElement(StreamView, { stream: await arrived, style: { width: 160, height: 120 } }));

    const picture = document.querySelector('video')!;
    const voice = document.querySelector('audio')!;
    const moves = async () => {
      const before = picture.currentTime;
      await wait(1000);
      return picture.currentTime > before;
    };
    const first = await moves();
    await flipCamera({ stream, connections: [caller], front: false });
    const turned = await moves();
    const heard = !voice.paused && voice.currentTime > 0;
    [caller, callee].forEach((end) => end.close());
    return { first, turned, heard, left: document.querySelectorAll('audio').length };
  });
  expect(seen).toEqual({ first: true, turned: true, heard: true, left: 0 });
});
