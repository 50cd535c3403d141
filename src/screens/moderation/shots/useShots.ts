import { useRef } from 'react';
import { pickScreenshots, type PickedAsset } from '#/lib/pictures/pickImage';
import { uploadMedia } from '#/media/upload';
import { mayStaySilent } from '#/platform/picker';

export const MOST_SHOTS = 5;

type Shots = readonly PickedAsset[];

/** Screenshots that somebody adds to a report or a message, which holds them. */
export function useShots(
  shots: Shots,
  change: (next: (held: Shots) => Shots) => void,
  onError: (text: string) => void,
) {
  const isPicking = useRef(false);
  return {
    shots,
    remove: (index: number) => change((held) => held.filter((_, at) => at !== index)),
    async add() {
      if (isPicking.current || shots.length >= MOST_SHOTS) return;
      // A file dialog that is left without a choice may never say so.
      isPicking.current = !mayStaySilent;
      try {
        const picked = await pickScreenshots(MOST_SHOTS - shots.length);
        change((held) => [...held, ...picked].slice(0, MOST_SHOTS));
      } catch {
        onError("Couldn't open your photos.");
      } finally {
        isPicking.current = false;
      }
    },
  };
}

/** Uploads the screenshots in the order shown, and returns the ids by which a report names them. */
export async function uploadShots(token: string, shots: Shots): Promise<string[]> {
  const ids: string[] = [];
  for (const { uri, mimeType } of shots) {
    const asset = { uri, type: 'image', mimeType: mimeType || 'image/jpeg' } as const;
    ids.push((await uploadMedia(token, asset)).media_id);
  }
  return ids;
}
