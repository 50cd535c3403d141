import { useEffect, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { EditedFrame } from '#/components/canvas/EditedFrame';
import { FastImage } from '#/components/media/FastImage';
import { StoryVideo } from '#/components/media/StoryVideo';
import type { MomentPost } from '#/contract/moments';
import { mediaUrl } from '#/media';
import { reloadMediaKey } from '#/media/key';
import { AFTER_ERROR_MS, useReloads, videoPatience } from '../../stories/viewer/reloads';
import type { useMomentVideo } from './useMomentVideo';

interface Props {
  post: MomentPost;
  video: ReturnType<typeof useMomentVideo>;
  muted: boolean;
  startAt: number;
  onProgress: (fraction: number, seconds: number, duration: number) => void;
  onDone: () => void;
}

const PHOTO_MS = 1_500;
const SPINNER_MS = 700;

/** A Moment's photo or video as its author framed it. What doesn't come is asked for again. */
export function ViewerMedia({ post, video, muted, startAt, onProgress, onDone }: Props) {
  const isVideo = post.media_kind === 'video';
  const { address, count, reload } = useReloads(post.media_id);
  const [loaded, setLoaded] = useState(false);
  const [failed, setFailed] = useState(false);
  useEffect(() => {
    if (loaded) return undefined;
    const patience = failed ? AFTER_ERROR_MS : videoPatience(count) - (isVideo ? 0 : PHOTO_MS);
    const timer = setTimeout(() => {
      setFailed(false);
      void reloadMediaKey().finally(reload);
    }, patience);
    return () => clearTimeout(timer);
  }, [loaded, failed, count, isVideo, reload]);
  return (
    <>
      <EditedFrame edit={post.edit}>
        {isVideo ? (
          <StoryVideo
            key={count}
            uri={address}
            poster={mediaUrl(post.poster_id)}
            loop
            muted={muted}
            contentFit="contain"
            startAt={startAt}
            progressInterval={0.1}
            onPlayer={video.onPlayer}
            onFirstFrame={() => setLoaded(true)}
            onProgress={onProgress}
            onDone={onDone}
            style={StyleSheet.absoluteFill}
          />
        ) : (
          <FastImage
            key={count}
            source={{ uri: address }}
            resizeMode="contain"
            onLoad={() => setLoaded(true)}
            onError={() => setFailed(true)}
            style={StyleSheet.absoluteFill}
          />
        )}
      </EditedFrame>
      {!loaded && <LateSpinner />}
    </>
  );
}

function LateSpinner() {
  const [due, setDue] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setDue(true), SPINNER_MS);
    return () => clearTimeout(timer);
  }, []);
  return (
    due && (
      <View style={styles.spinner}>
        <ActivityIndicator color="#ffffff" size="large" accessibilityLabel="Loading" />
      </View>
    )
  );
}

const styles = StyleSheet.create({
  spinner: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
});
