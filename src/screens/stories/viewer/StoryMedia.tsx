import { LinearGradient } from 'expo-linear-gradient';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import { FastImage } from '#/components/media/FastImage';
import { StoryVideo } from '#/components/media/StoryVideo';
import type { StoryItem } from '#/contract/stories';
import { memo } from '#/lib/memo';
import { bgStops } from '#/lib/stories/storyBackgrounds';
import { reloadMediaKey } from '#/media/key';
import type { VideoPlayer } from '#/platform/video';
import { kindOf } from './playing';
import { AFTER_ERROR_MS, useReloads, videoPatience } from './reloads';

interface Props {
  item: StoryItem;
  /** False for a neighbour, which is only made ready. */
  isCurrent: boolean;
  paused: boolean;
  loaded: boolean;
  onLoaded: (id: string) => void;
  onProgress: (part: number) => void;
  onEnd: () => void;
}

const WHOLE = StyleSheet.absoluteFill;

/** A story's photo, video or gradient. */
export const StoryMedia = memo(function StoryMedia(props: Props) {
  const { item } = props;
  const kind = kindOf(item);
  if (kind === 'audio')
    return (
      <LinearGradient
        colors={[...bgStops(item.background)]}
        start={{ x: 0, y: 0 }}
        end={{ x: 1, y: 1 }}
        style={WHOLE}
      />
    );
  return kind === 'video' ? <Video {...props} /> : <Photo {...props} />;
});

function Photo({ item, isCurrent, onLoaded }: Props) {
  const { address, count, reload } = useReloads(item.media_id);
  const [failed, setFailed] = useState(false);
  useEffect(() => {
    if (!failed || !isCurrent) return;
    void reloadMediaKey();
    const timer = setTimeout(() => {
      setFailed(false);
      reload();
    }, AFTER_ERROR_MS);
    return () => clearTimeout(timer);
  }, [failed, isCurrent, reload]);
  return (
    <FastImage
      key={count}
      source={{ uri: address }}
      onLoad={() => {
        setFailed(false);
        onLoaded(item.id);
      }}
      onError={() => setFailed(true)}
      style={WHOLE}
    />
  );
}

function Video({ item, isCurrent, paused, loaded, onLoaded, onProgress, onEnd }: Props) {
  const { address, count, reload } = useReloads(item.media_id);
  const player = useRef<VideoPlayer | null>(null);
  useEffect(() => {
    if (loaded || !isCurrent) return;
    const timer = setTimeout(() => void reloadMediaKey().finally(reload), videoPatience(count));
    return () => clearTimeout(timer);
  }, [loaded, isCurrent, count, reload]);
  // A user who comes back to the video sees it from its beginning.
  useEffect(() => {
    if (!isCurrent && player.current) player.current.currentTime = 0;
  }, [isCurrent]);
  return (
    <StoryVideo
      key={count}
      uri={address}
      muted={!isCurrent}
      paused={!isCurrent || paused}
      onPlayer={(made) => {
        player.current = made;
      }}
      onFirstFrame={() => onLoaded(item.id)}
      onProgress={(part) => isCurrent && !paused && onProgress(part)}
      onDone={() => isCurrent && onEnd()}
      style={WHOLE}
    />
  );
}
