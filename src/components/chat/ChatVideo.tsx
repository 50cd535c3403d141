import { createContext, useContext, useEffect, useRef } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { useMicBusy } from '#/lib/voice/micLock';
import { useOwned } from '#/platform/useOwned';
import { createVideoPlayer, VideoSurface } from '#/platform/video';
import { useCovered } from '../overlay/OverlayHost';

/** Whether another page lies over the chat. */
export const ChatCoveredContext = createContext(false);

interface Props {
  uri: string | null;
  /** Starts by itself and begins again at its end. */
  plays?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** A video of a chat, with the platform's own controls. */
export function ChatVideo({ uri, plays = false, style }: Props) {
  const player = useOwned(() => {
    const made = createVideoPlayer(uri);
    made.loop = plays;
    if (plays) made.play();
    return made;
  }, uri);
  // A call, a profile or the large view lies over its controls. What plays goes on after it, and so does what was only
  // loading.
  const isHushed = useMicBusy();
  const isCovered = useCovered();
  const silent = useContext(ChatCoveredContext) || isCovered || isHushed;
  const goesOn = useRef(false);
  useEffect(() => {
    if (silent) {
      goesOn.current = player.playing || (plays && player.status !== 'readyToPlay');
      player.pause();
    } else if (goesOn.current) {
      goesOn.current = false;
      player.play();
    }
  }, [player, silent, plays]);
  return <VideoSurface player={player} contentFit="contain" controls style={style} />;
}
