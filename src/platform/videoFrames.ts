import type { LoadedPicture } from './picture';
import { unload } from './mediaElement';

const NEW_FRAME_MS = 250;

/** Still pictures of a video in the browser, taken one after another on an element of their own. */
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
    const loaded = [happened(video, 'loadeddata'), newFrame(video)];
    video.src = uri;
    await Promise.all(loaded);
    const scale = Math.min(1, maxWidth / video.videoWidth);
    const canvas = document.createElement('canvas');
    canvas.width = Math.round(video.videoWidth * scale);
    canvas.height = Math.round(video.videoHeight * scale);
    const frames: LoadedPicture[] = [];
    for (const time of times) {
      if (time !== video.currentTime) {
        const there = [happened(video, 'seeked'), newFrame(video)];
        video.currentTime = time;
        await Promise.all(there);
      }
      canvas.getContext('2d')!.drawImage(video, 0, 0, canvas.width, canvas.height);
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

/** A busy browser says "seeked" before the picture has changed. No picture comes where the same one stays. */
function newFrame(video: HTMLVideoElement): Promise<void> {
  return new Promise((resolve) => {
    const tells = 'requestVideoFrameCallback' in video;
    if (tells) video.requestVideoFrameCallback(() => resolve());
    setTimeout(resolve, tells ? NEW_FRAME_MS : 0);
  });
}

function happened(video: HTMLVideoElement, name: 'loadeddata' | 'seeked'): Promise<void> {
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
