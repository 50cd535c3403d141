import type { PostView } from '#/api/postView';
import { createClip, type Clip } from '#/lib/voice/clip';

/** One card's part in the app's only playback. */
export interface CardPlayback extends Clip {
  /** Hands the card the news of its sound. The returned function ends the playback with the card. */
  attach: (owner: Owner) => () => void;
}

interface Owner {
  onListen: (fraction: number) => void;
  /** The natural end. */
  onFinish: () => void;
}

export function createCardPlayback({ mediaId, durationSec }: PostView): CardPlayback {
  let owner: Owner | null = null;
  const clip = createClip(
    { mediaId, seconds: durationSec },
    { onHeard: (fraction) => owner?.onListen(fraction), onEnd: () => owner?.onFinish() },
  );
  return {
    ...clip,
    attach(next) {
      owner = next;
      return () => {
        owner = null;
        void clip.pause();
      };
    },
  };
}
