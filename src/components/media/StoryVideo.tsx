/*
 * Plays one video under an optional poster. `useOwned` supplies a player for the address; effects
 * then pass changed props on to it and subscribe to its events. The poster fades once two things
 * have happened, in whichever order: the first frame has had time to settle, and the position
 * shows that the video moves. `loadAgain` runs beside this and reloads the source after an error.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Animated, StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { guarded } from '#/lib/guarded';
import { memo } from '#/lib/memo';
import { tryLater } from '#/lib/serverBack';
import { NATIVE } from '#/platform/motion';
import { useOwned } from '#/platform/useOwned';
import { createVideoPlayer, VideoSurface, type VideoPlayer, type VideoSurfaceProps } from '#/platform/video';
import { FastImage } from './FastImage';
import { useAnimatedValue } from '../motion/useAnimatedValue';

interface Props extends Pick<VideoSurfaceProps, 'contentFit' | 'surfaceType'> {
  uri?: string | null;
  style?: StyleProp<ViewStyle>;
  muted?: boolean;
  loop?: boolean;
  /** Fraction, position and length in seconds. */
  onProgress?: (fraction: number, seconds: number, duration: number) => void;
  onDone?: () => void;
  /** Absent: the video plays from the start, and the caller holds the player. */
  paused?: boolean;
  /** Covers the video until it really moves. */
  poster?: string | null;
  /**
   * In seconds; applied only when a player is created, so a later change doesn't seek.
   */
  startAt?: number;
  /**
   * Called with each new player, and again when the callback itself changes.
   */
  onPlayer?: (player: VideoPlayer) => void;
  /** Seconds between two progress reports. */
  progressInterval?: number;
  onFirstFrame?: () => void;
}

/** A position that only a moving video reaches. */
const MOVES_AT_S = 0.12;
/**
 * How long the first frame must have been reported before it counts for removing the poster.
 */
const SETTLE_MS = 220;
const FADE_MS = 160;

/** The one view through which the app shows a video. */
export const StoryVideo = memo(function StoryVideo({
  uri,
  style,
  muted = false,
  loop = false,
  onProgress,
  onDone,
  paused,
  contentFit = 'cover',
  poster,
  startAt = 0,
  onPlayer,
  surfaceType = 'textureView',
  progressInterval = 0.25,
  onFirstFrame,
}: Props) {
  // Everything is set before `play`, so the video doesn't start with sound or from the wrong
  // place. The effects below repeat `muted`, `loop` and `paused` for later changes; `startAt` and
  // `progressInterval` are read only here.
  const player = useOwned(() => {
    const made = createVideoPlayer(uri ?? '');
    guarded(() => {
      made.loop = loop;
      made.muted = muted;
      made.timeUpdateInterval = progressInterval;
      if (startAt > 0) made.currentTime = startAt;
      if (paused !== true) made.play();
    });
    return made;
  }, uri ?? '');
  const [firstFrame, setFirstFrame] = useState(false);
  const [moves, setMoves] = useState(false);
  const settling = useRef<ReturnType<typeof setTimeout>>(undefined);

  useEffect(() => {
    onPlayer?.(player);
  }, [player, onPlayer]);
  useEffect(() => {
    guarded(() => {
      player.muted = muted;
      player.loop = loop;
    });
  }, [player, muted, loop]);
  useEffect(() => {
    // When `paused` is absent the player is left alone, so this doesn't work against a caller who
    // plays and pauses it directly.
    if (paused !== undefined) guarded(() => (paused ? player.pause() : player.play()));
  }, [player, paused]);

  // An effect event sees the latest props, so a new `onProgress` doesn't make the listeners
  // subscribe again.
  const progressed = useEffectEvent((seconds: number) => {
    if (seconds > MOVES_AT_S) setMoves(true);
    const { duration } = player;
    // No report goes out while the length is unknown. Position 3 of 12 seconds gives 0.25, and a
    // position past the end still gives 1.
    if (duration > 0) onProgress?.(Math.min(1, seconds / duration), seconds, duration);
  });
  const ended = useEffectEvent(() => onDone?.());
  useEffect(() => {
    const stops: (() => void)[] = [];
    guarded(() => stops.push(player.on('timeUpdate', ({ currentTime }) => progressed(currentTime))));
    guarded(() => stops.push(player.on('playToEnd', () => ended())));
    return () => stops.forEach(guarded);
  }, [player]);
  // Without this the timer could still set state after unmounting.
  useEffect(() => () => clearTimeout(settling.current), []);
  useEffect(() => loadAgain(player, uri), [player, uri]);

  return (
    <View style={[styles.view, style]}>
      <VideoSurface
        player={player}
        contentFit={contentFit}
        surfaceType={surfaceType}
        style={StyleSheet.absoluteFill}
        onFirstFrame={() => {
          // A further first frame restarts the wait instead of adding a second timer. The caller
          // hears of it at once, without the delay.
          clearTimeout(settling.current);
          settling.current = setTimeout(() => setFirstFrame(true), SETTLE_MS);
          onFirstFrame?.();
        }}
      />
      <Poster uri={poster} fit={contentFit} leaves={firstFrame && moves} />
    </View>
  );
});

interface PosterProps {
  uri?: string | null;
  fit: 'cover' | 'contain';
  leaves: boolean;
}

/** Leaves once: a picture that is known only when the video moves already doesn't cover it again. */
function Poster({ uri, fit, leaves }: PosterProps) {
  const opacity = useAnimatedValue(1);
  const [gone, setGone] = useState(false);
  useEffect(() => {
    if (!leaves) return;
    const fade = Animated.timing(opacity, { toValue: 0, duration: FADE_MS, useNativeDriver: NATIVE });
    // A fade that was stopped reports `finished` as false, and the poster then stays mounted.
    fade.start(({ finished }) => finished && setGone(true));
    return () => fade.stop();
  }, [leaves, opacity]);
  // `gone` is never set back, and the fade runs even without an address; that is why a late
  // picture stays away.
  if (gone || !uri) return null;
  return (
    <Animated.View pointerEvents="none" style={[StyleSheet.absoluteFill, { opacity }]}>
      <FastImage source={{ uri }} resizeMode={fit} style={StyleSheet.absoluteFill} />
    </Animated.View>
  );
}

/** A video that the connection lost goes on where it was. */
function loadAgain(player: VideoPlayer, uri: string | null | undefined): () => void {
  // Counts the errors for this player and address. It isn't set back when the video recovers, so a
  // later error passes a higher number to `tryLater`.
  let tries = 0;
  let stopTrying = () => {};
  const stop = player.on('statusChange', ({ status }) => {
    // Any change of status cancels the waiting attempt, so at most one is pending.
    stopTrying();
    if (status !== 'error' || !uri) return;
    stopTrying = tryLater(tries, () =>
      guarded(() => {
        // The position must be read before `replace` changes the source, and is set again
        // afterwards.
        const { currentTime } = player;
        player.replace(uri);
        if (currentTime > 0) player.currentTime = currentTime;
      }),
    );
    tries += 1;
  });
  // Ends the listener first and then the pending attempt, so that no new one can be scheduled in
  // between.
  return () => {
    stop();
    stopTrying();
  };
}

const styles = StyleSheet.create({ view: { overflow: 'hidden' } });
