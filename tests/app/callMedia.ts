import { expect, type Page } from '@playwright/test';

// What arrives at the other end of a call, measured where the person would hear and see it.

/** How many voices of others sound. The made-up microphones beep once a second. */
export function heardVoices(page: Page): Promise<number> {
  return page.evaluate(async () => {
    const AUDIBLE = 0.02;
    const context = new AudioContext();
    const samples = new Float32Array(32_768);
    const meters = [...document.querySelectorAll('audio')].flatMap(({ paused, srcObject }) => {
      if (paused || !(srcObject instanceof MediaStream)) return [];
      const meter = context.createAnalyser();
      // The last 0.7 seconds at each look: a busy page looks seldom, and a beep is short.
      meter.fftSize = samples.length;
      context.createMediaStreamSource(srcObject).connect(meter);
      return meter;
    });
    const heard = new Set<AnalyserNode>();
    // By the time of the sound itself, which may begin late.
    while (context.currentTime < 1.3 && heard.size < meters.length) {
      for (const meter of meters) {
        meter.getFloatTimeDomainData(samples);
        if (samples.some((sample) => Math.abs(sample) > AUDIBLE)) heard.add(meter);
      }
      await new Promise((resolve) => setTimeout(resolve, 100));
    }
    await context.close();
    return heard.size;
  });
}

/** Of many sounds and pictures at once a busy machine lets some wait. */
const timeout = 60_000;

export async function hears(page: Page, others = 1): Promise<void> {
  await expect.poll(() => heardVoices(page), { intervals: [0], timeout }).toBe(others);
}

/** How many pictures of others move on the screen. */
export function movingPictures(page: Page): Promise<number> {
  return page.evaluate(async () => {
    const isOther = ({ srcObject }: HTMLVideoElement) =>
      srcObject instanceof MediaStream && !srcObject.getVideoTracks()[0]?.label.startsWith('fake_device');
    const look = (video: HTMLVideoElement) => {
      const canvas = new OffscreenCanvas(64, 48);
      const context = canvas.getContext('2d')!;
      context.drawImage(video, 0, 0, 64, 48);
      return context.getImageData(0, 0, 64, 48).data;
    };
    const others = [...document.querySelectorAll('video')].filter(isOther);
    const before = others.map(look);
    const moved = new Set<HTMLVideoElement>();
    // On a busy machine few pictures come through.
    for (let i = 0; i < 20 && moved.size < others.length; i += 1) {
      await new Promise((resolve) => setTimeout(resolve, 100));
      others.forEach((video, index) => {
        if (look(video).some((value, at) => Math.abs(value - before[index]![at]!) > 40)) moved.add(video);
      });
    }
    return moved.size;
  });
}

export async function sees(page: Page, others = 1): Promise<void> {
  await expect.poll(() => movingPictures(page), { timeout }).toBe(others);
}

/** The microphones and cameras that are on. To be asked for before the page opens any. */
export async function watchDevices(page: Page): Promise<() => Promise<number>> {
  await page.evaluate(() => {
    const tracks: MediaStreamTrack[] = [];
    const { mediaDevices } = navigator;
    const open = mediaDevices.getUserMedia.bind(mediaDevices);
    mediaDevices.getUserMedia = async (constraints) => {
      const stream = await open(constraints);
      tracks.push(...stream.getTracks());
      return stream;
    };
    Object.assign(window, { devicesOn: () => tracks.filter((it) => it.readyState === 'live').length });
  });
  return () => page.evaluate(() => (window as unknown as { devicesOn(): number }).devicesOn());
}

/** Takes the cameras and microphones away that the page has opened since this was asked for. */
export async function watchWebcams(page: Page): Promise<() => Promise<void>> {
  await page.evaluate(() => {
    const tracks: MediaStreamTrack[] = [];
    const { mediaDevices } = navigator;
    const open = mediaDevices.getUserMedia.bind(mediaDevices);
    mediaDevices.getUserMedia = async (constraints) => {
      const stream = await open(constraints);
      tracks.push(...stream.getTracks());
      return stream;
    };
    const unplug = () =>
      tracks.splice(0).forEach((track) => {
        track.stop();
        track.dispatchEvent(new Event('ended'));
      });
    Object.assign(window, { unplug });
  });
  return () => page.evaluate(() => (window as unknown as { unplug(): void }).unplug());
}
