import { useSyncExternalStore } from 'react';
import { useHidden } from '#/components/overlay/OverlayHost';
import { useLag } from '#/components/useLag';
import { isSounding, onSilence, onSound } from '#/lib/voice/audio';
import { useMicBusy } from '#/lib/voice/micLock';
import { activity, onActivity } from '#/platform/appState';
import { PLAYS_ON } from '#/platform/video';

/** Between two voices a video would begin for an instant. */
const BETWEEN_MS = 300;

/**
 * Whether a Moment's video has to rest: somebody records or talks in a call, or a voice plays, as a comment does, over
 * which the video's sound would lie; or nobody sees it beneath another page or in a browser's tab that was left, where
 * it would be repeated over and over.
 */
export function useHushed(muted = false): boolean {
  const recording = useMicBusy();
  const isVoiceHeard = useLag(useSyncExternalStore(followVoices, isSounding), BETWEEN_MS);
  const isLeft = useSyncExternalStore(onActivity, playsUnseen);
  return useHidden() || recording || isLeft || (isVoiceHeard && !muted);
}

function followVoices(changed: () => void): () => void {
  const stops = [onSound(changed), onSilence(changed)];
  return () => stops.forEach((stop) => stop());
}

const playsUnseen = () => PLAYS_ON && activity() !== 'active';
