/*
 * Creates one playback per mounted page and joins its methods with the current values of its two
 * stores, so the page renders again when either changes.
 */
import { useEffect, useState } from 'react';
import { useStore } from '#/lib/store';
import { createPagePlayback, type Holder, type PagePlayback, type PageState } from './pagePlayback';

export interface ShownPlayback extends PagePlayback {
  isPlaying: boolean;
  holder: Holder | null;
}

/** The voice of the calling page; it falls silent with the page. */
export function usePagePlayback(page: PageState): ShownPlayback {
  const [playback] = useState(() => createPagePlayback(page));
  const isPlaying = useStore(playback.playing);
  const holder = useStore(playback.holding);
  // Without a dependency list this runs after every render.
  useEffect(() => playback.update(page));
  useEffect(() => () => playback.leave(), [playback]);
  return { ...playback, isPlaying, holder };
}
