import { expect, type Page } from '@playwright/test';

// What arrives at the other end of a call, measured where the person would hear and see it.

/** The loudest moment within a while: the made-up microphone beeps once a second. */
export function loudness(page: Page): Promise<number> {
  return page.evaluate(async () => {
    const context = new AudioContext();
    const meter = context.createAnalyser();
    for (const voice of document.querySelectorAll('audio')) {
      if (voice.paused || !(voice.srcObject instanceof MediaStream)) continue;
      context.createMediaStreamSource(voice.srcObject).connect(meter);
    }
    const samples = new Float32Array(meter.fftSize);
    let loudest = 0;
    const end = performance.now() + 1300;
    while (performance.now() < end) {
      meter.getFloatTimeDomainData(samples);
      loudest = samples.reduce((most, sample) => Math.max(most, Math.abs(sample)), loudest);
      await new Promise((resolve) => setTimeout(resolve, 20));
    }
    await context.close();
    return loudest;
  });
}

const AUDIBLE = 0.02;

export async function hears(page: Page, sound = true): Promise<void> {
  const heard = expect.poll(() => loudness(page), { intervals: [0] });
  await (sound ? heard.toBeGreaterThan(AUDIBLE) : heard.toBeLessThan(AUDIBLE));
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
  await expect.poll(() => movingPictures(page)).toBe(others);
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
