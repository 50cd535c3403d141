/*
 * Shows the media of a reported item by first settling its address and then choosing a voice bar,
 * a video or a picture. An item with a secret gets its address from useChatMedia, the others from
 * mediaUrl. Videos share one module-wide store that holds the id of the started one, so starting a
 * second turns the first back into its still picture. The same store is emptied when another sound
 * begins or the started video leaves the page.
 */
import { useEffect, useId } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { FastImage } from '#/components/media/FastImage';
import { StoryVideo } from '#/components/media/StoryVideo';
import { useCovered } from '#/components/overlay/OverlayHost';
import { useInSight } from '#/components/page/inSight';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { VoiceNoteBar } from '#/components/voice/VoiceNoteBar';
import type { AdminMediaItem } from '#/contract/admin';
import { useChatMedia } from '#/crypto/chatMedia';
import { createStore, useStore } from '#/lib/store';
import { onSound, stopActivePlayback } from '#/lib/voice/audio';
import { useMicBusy } from '#/lib/voice/micLock';
import { mediaUrl } from '#/media';

/**
 * A null item, or one without a media_id, draws nothing, so callers can place this without
 * checking first.
 */
interface Props {
  item: AdminMediaItem | null;
  /** Of a video or picture. */
  height?: number;
}

/** A recording, a video behind its still picture, or a picture, as administrators see it. */
export function AdminMedia({ item, height = 260 }: Props) {
  const theme = useTheme();
  // Hooks must run in the same order at each render, so this one stands before the early return
  // and is handed null when there is nothing to decrypt.
  const opened = useChatMedia(item?.media_secret ? item : null);
  if (!item?.media_id) return null;
  const { media_id, media_kind, duration_s = 0, poster_id } = item;
  // With a secret the address is missing until the file has been opened, and stays so if that
  // fails; the text below tells the two apart.
  const address = item.media_secret ? opened.uri : mediaUrl(media_id);
  if (!address) {
    return (
      <Text style={[styles.wait, { color: theme.text2 }]}>
        {opened.failed ? "The file can't be opened." : 'Loading…'}
      </Text>
    );
  }
  // Without a kind, a length decides: 12 seconds and no kind gives a voice bar, while 0 falls
  // through to the picture at the end.
  if (media_kind === 'audio' || (!media_kind && duration_s)) {
    return <VoiceNoteBar t={theme} uri={address} durationSec={duration_s} seed={media_id} width={260} />;
  }
  if (media_kind === 'video') {
    // The key makes another media_id a fresh Video with its own id, so it does not begin as
    // already started.
    return <Video key={media_id} address={address} poster={poster_id ?? null} height={height} />;
  }
  return (
    <FastImage
      source={{ uri: address }}
      resizeMode="contain"
      style={[styles.box, { height, backgroundColor: theme.fill }]}
    />
  );
}

/** The video that was started last. It has no button to stop: the next sound ends it. */
const started = createStore<string | null>(null);

function Video({ address, poster, height }: { address: string; poster: string | null; height: number }) {
  // One id per mounted Video, not per file: the same video shown in two places still counts as
  // two.
  const id = useId();
  const isStarted = useStore(started, (held) => held === id);
  useEffect(() => {
    if (!isStarted) return undefined;
    stopActivePlayback();
    // Clears the store only while it still holds this id. When "two" takes over from "one", the
    // cleanup of "one" finds "two" there and leaves it.
    const end = () => started.set((held) => (held === id ? null : held));
    // What the cleanup runs: the function that onSound gave back, which ends the listening, and
    // then end itself, so that a video unmounted while playing does not stay marked as started.
    const ends = [onSound(end), end];
    return () => ends.forEach((each) => each());
  }, [isStarted, id]);
  // Covered or out of sight pauses the video, and a busy microphone only mutes it. None of them
  // touches the store, so playing resumes when the reason is gone.
  const isCovered = useCovered();
  const inSight = useInSight();
  const inCall = useMicBusy();
  if (isStarted) {
    return (
      <View style={[styles.box, styles.black, { height }]}>
        <StoryVideo
          uri={address}
          contentFit="contain"
          loop
          paused={isCovered || !inSight}
          muted={inCall}
          style={StyleSheet.absoluteFill}
        />
      </View>
    );
  }
  // Until the press there is only the poster, if any, and the button; the player is mounted once
  // this id is in the store.
  return (
    <Touchable
      label="Play the video"
      pressedOpacity={0.85}
      onPress={() => started.set(id)}
      style={[styles.box, styles.black, { height }]}
    >
      {poster && (
        <FastImage source={{ uri: mediaUrl(poster) }} resizeMode="contain" style={StyleSheet.absoluteFill} />
      )}
      <View style={styles.play}>
        <Icon name="play" size={24} color="#ffffff" fill="#ffffff" />
      </View>
      <Text style={styles.hint}>Tap to play video</Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  box: { width: '100%', borderRadius: 14, overflow: 'hidden' },
  wait: { fontSize: 14 },
  black: { backgroundColor: '#000000', alignItems: 'center', justifyContent: 'center' },
  play: {
    width: 56,
    height: 56,
    borderRadius: 28,
    backgroundColor: 'rgba(0,0,0,0.6)',
    alignItems: 'center',
    justifyContent: 'center',
  },
  hint: {
    color: '#ffffff',
    fontSize: 13,
    fontWeight: '600',
    marginTop: 10,
    textShadowColor: 'rgba(0,0,0,0.8)',
    textShadowRadius: 4,
  },
});
