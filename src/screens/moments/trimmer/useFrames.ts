import { useEffect, useState } from 'react';
import type { LoadedPicture } from '#/platform/picture';
import type { VideoPlayer } from '#/platform/video';

/** The video starts first. */
const WAIT_MS = 350;
const PICTURE_W = 36;
const MAX_WIDTH = 140;

/** Small pictures of equal stretches of the video, for a strip of this width. Empty until they are there. */
export function useFrames(player: VideoPlayer | null, width: number, length: number): LoadedPicture[] {
  const [frames, setFrames] = useState<LoadedPicture[]>([]);
  useEffect(() => {
    if (!player) return undefined;
    let wanted = true;
    const count = Math.max(8, Math.round(width / PICTURE_W));
    const times = Array.from({ length: count }, (_, i) =>
      Math.max(0, Math.min(length - 0.05, ((i + 0.5) / count) * length)),
    );
    // A long video gives them slowly: until the next ones are there, the last one fills the strip.
    const show = (taken: LoadedPicture[]) => {
      if (wanted && taken.length > 0) setFrames(times.map((_, i) => taken[i] ?? taken.at(-1)!));
      return wanted;
    };
    const take = async () => {
      const taken = await player.frames(times, MAX_WIDTH, show).catch((error: unknown) => {
        console.warn('a video gave no pictures', error);
        return [];
      });
      show(taken);
    };
    const timer = setTimeout(() => void take(), WAIT_MS);
    return () => {
      wanted = false;
      clearTimeout(timer);
    };
  }, [player, width, length]);
  return frames;
}
