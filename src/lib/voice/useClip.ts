import { useEffect } from 'react';
import { useOwned } from '#/platform/useOwned';
import { createClip, type Clip, type ClipSound } from './clip';

/** The calling component's own sound, silent once it is gone. */
export function useClip({ uri, mediaId, seconds }: ClipSound): Clip {
  const clip = useOwned(createClip);
  useEffect(() => clip.load({ uri, mediaId, seconds }), [clip, uri, mediaId, seconds]);
  return clip;
}
