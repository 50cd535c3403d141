import type { LoadedPicture } from './picture';
import { videoEntries } from './videoEntries';
import { unload } from './mediaElement';

/** So long after a seek even a busy browser has drawn the new picture. */
const LATE_FRAME_MS = 250;
/** A browser goes back this far for the sound, and must not get to the pictures before an entry by that. */
const SOUND_AHEAD_S = 0.15;
/** Where the times lie further apart than twice this, an earlier picture does: the exact one isn't worth the wait. */
const COARSE_S = 2;

/**
 * Still pictures of a video in the browser, taken one after another on an element of their own. Where one that is
 * quickly reached lies closer to a time than to the next, it is taken instead.
 */
export async function takeFrames(
  uri: string,
  times: number[],
  maxWidth: number,
  onPart?: (taken: LoadedPicture[]) => boolean,
): Promise<LoadedPicture[]> {
  const video = document.createElement('video');
  video.muted = true;
  video.playsInline = true;
  video.preload = 'auto';
  // Without it the browser lets nobody read the picture of another server's video.
  if (/^https?:/i.test(uri)) video.crossOrigin = 'anonymous';
  try {
    const loaded = happened(video, 'loadedmetadata');
    video.src = uri;
    const [entries] = await Promise.all([entriesOf(uri), loaded]);
    const scale = Math.min(1, maxWidth / video.videoWidth);
    const canvas = document.createElement('canvas');
    canvas.width = Math.round(video.videoWidth * scale);
    canvas.height = Math.round(video.videoHeight * scale);
    const context = canvas.getContext('2d', { willReadFrequently: true })!;
    const frames: LoadedPicture[] = [];
    for (const time of quickTimes(times, entries)) {
      await seek(video, time);
      context.drawImage(video, 0, 0, canvas.width, canvas.height);
      const picture = {
        width: canvas.width,
        height: canvas.height,
        uri: canvas.toDataURL('image/jpeg', 0.8),
      };
      frames.push(picture);
      if (onPart?.([...frames]) === false) break;
    }
    return frames;
  } finally {
    unload(video);
  }
}

/** Times that are reached sooner, where there are any nearby; a video can be entered at `entries`. */
export function quickTimes(times: number[], entries: number[]): number[] {
  const reach = times.length > 1 ? (times[1]! - times[0]!) / 2 : 0;
  return times.map((time) => {
    const away = (place: number) => Math.abs(place - time);
    const [nearest = NaN] = entries
      .map((entry) => entry + SOUND_AHEAD_S)
      .sort((one, other) => away(one) - away(other));
    if (away(nearest) <= reach) return nearest;
    return entries.length > 0 && reach > COARSE_S ? time - reach : time;
  });
}

/** Only for a file at hand: any other would have to be downloaded once more. */
async function entriesOf(uri: string): Promise<number[]> {
  if (!uri.startsWith('blob:')) return [];
  const read = async (from: number, to: number) => {
    const part = await fetch(uri, { headers: { range: `bytes=${from}-${to - 1}` } });
    if (part.status === 206) return new DataView(await part.arrayBuffer());
    await part.body?.cancel();
    throw new Error('This browser reads files only as a whole');
  };
  return videoEntries(read).catch(() => []);
}

/** A busy browser says "seeked" before the picture has changed. No picture comes where the same one stays. */
async function seek(video: HTMLVideoElement, time: number): Promise<void> {
  const there = happened(video, 'seeked');
  const drawn = new Promise<void>((resolve) => {
    if ('requestVideoFrameCallback' in video) video.requestVideoFrameCallback(() => resolve());
    else resolve();
  });
  video.currentTime = time;
  await there;
  await Promise.race([drawn, new Promise((resolve) => setTimeout(resolve, LATE_FRAME_MS))]);
}

function happened(video: HTMLVideoElement, name: 'loadedmetadata' | 'seeked'): Promise<void> {
  return new Promise((resolve, reject) => {
    const failed = () => reject(new Error(video.error?.message || 'Video failed'));
    video.addEventListener('error', failed, { once: true });
    video.addEventListener(
      name,
      () => {
        video.removeEventListener('error', failed);
        resolve();
      },
      { once: true },
    );
  });
}
