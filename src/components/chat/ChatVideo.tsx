import type { StyleProp, ViewStyle } from 'react-native';
import { useOwned } from '#/platform/useOwned';
import { createVideoPlayer, VideoSurface } from '#/platform/video';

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
  return <VideoSurface player={player} contentFit="contain" controls style={style} />;
}
