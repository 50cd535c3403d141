import { useEffect, useEffectEvent, useRef } from 'react';
import { useStore } from '#/lib/store';
import type { ClipSound } from '#/lib/voice/clip';
import { useClip } from '#/lib/voice/useClip';

interface Sound extends ClipSound {
  /** Begins when it is first shown, or when a pause that holds it back is over. */
  autoPlay?: boolean;
  /** The story is held or covered. */
  paused?: boolean;
}

/** The sound of a voice on a story: a tap starts it from its beginning or stops it, and a held story holds it. */
export function useStoryVoice({ autoPlay = false, paused = false, ...sound }: Sound) {
  const clip = useClip(sound);
  const state = useStore(clip.state);
  /** Seconds to go on from after the pause. */
  const resumeAt = useRef<number | null>(autoPlay ? 0 : null);

  const follow = useEffectEvent((held: boolean) => {
    if (held) {
      if (!clip.state.get().playing) return;
      resumeAt.current = clip.state.get().position;
      void clip.pause();
    } else if (resumeAt.current !== null) {
      void clip.start(resumeAt.current);
      resumeAt.current = null;
    }
  });
  useEffect(() => follow(paused), [paused, clip]);

  return {
    ...state,
    toggle() {
      resumeAt.current = null;
      clip.toggle();
    },
    seek(fraction: number) {
      resumeAt.current = null;
      clip.seek(fraction);
    },
  };
}
