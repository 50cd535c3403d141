import { useContext, useEffect, useRef } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { createBus } from '#/lib/store';
import { onSound, stopActivePlayback } from '#/lib/voice/audio';
import { giveMic, useMicBusy } from '#/lib/voice/micLock';
import { onActivity } from '#/platform/appState';
import { useOwned } from '#/platform/useOwned';
import { createVideoPlayer, VideoSurface, type VideoPlayer } from '#/platform/video';
import { useCovered } from '../overlay/OverlayHost';
import { ChatCoveredContext } from './covered';

const started = createBus<[VideoPlayer]>();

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
  // A browser plays on in a tab that was left: there the video ends.
  useEffect(
    () => (plays ? onActivity((now) => void (player.loop = now === 'active')) : undefined),
    [player, plays],
  );
  // Of videos and voices only the last one that was started is heard.
  useEffect(() => {
    const ends = [
      player.on('playingChange', ({ isPlaying }) => {
        if (!isPlaying) return;
        giveMic();
        stopActivePlayback();
        started.emit(player);
      }),
      started.on((other) => other !== player && player.pause()),
      onSound(() => player.pause()),
    ];
    return () => ends.forEach((end) => end());
  }, [player]);
  return <VideoSurface player={player} contentFit="contain" controls style={style} />;
}
