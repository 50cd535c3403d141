import { useSyncExternalStore } from 'react';
import { useLag } from '#/components/useLag';
import { isSounding, onSilence, onSound } from '#/lib/voice/audio';

/** Between two voices a video would begin for an instant. */
const BETWEEN_MS = 300;

/** Whether a voice plays, as a comment does: the sound of a video would lie over it. */
export function useVoiceHeard(): boolean {
  return useLag(useSyncExternalStore(follow, isSounding), BETWEEN_MS);
}

function follow(changed: () => void): () => void {
  const stops = [onSound(changed), onSilence(changed)];
  return () => stops.forEach((stop) => stop());
}
