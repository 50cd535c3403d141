import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { FastImage } from '#/components/media/FastImage';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { memo } from '#/lib/memo';
import { driveClip, type ClipDrive } from '#/lib/moments/clipDrive';
import type { ClipPool, Grant } from '#/lib/moments/clipPool';
import { NATIVE } from '#/platform/motion';
import { VideoSurface } from '#/platform/video';

interface Props {
  pool: ClipPool;
  uri: string;
  /** A still picture that lies over the video until it really moves. */
  cover: string | null;
  /** The clip's turn is over: its card removes it soon. */
  leaving: boolean;
  fit: 'cover' | 'contain';
  muted: boolean;
  paused: boolean;
  onProgress: (fraction: number, seconds: number, duration: number) => void;
  onDone: () => void;
}

/** Seconds played before the cover goes: once a picture of the video has been drawn here, and in any case. */
const MOVED_S = { drawn: 0.1, anyway: 0.5 };
const FADE_MS = { out: 150, back: 180 };

/** A video on a player that the cards of the feed share. */
export const SharedClip = memo(function SharedClip(props: Props) {
  const { pool, uri, cover, leaving, fit, muted, paused, onProgress, onDone } = props;
  const grant = useBorrowed(pool, uri);
  const drive = useRef<ClipDrive | null>(null);
  const [started, setStarted] = useState(false);
  const [coverState, setCoverState] = useState<'loading' | 'there' | 'failed'>('loading');
  const hasCover = cover !== null && coverState !== 'failed';
  const reveal = useReveal(leaving);

  const progressed = useEffectEvent((seconds: number, duration: number) => {
    reveal.follow(seconds);
    if (duration > 0) onProgress(Math.min(1, seconds / duration), seconds, duration);
  });
  const ended = useEffectEvent(onDone);
  const begin = useEffectEvent((granted: Grant) =>
    driveClip({
      ...granted,
      pool,
      address: uri,
      paused,
      muted,
      onStart: () => setStarted(true),
      onTime: (seconds, duration) => progressed(seconds, duration),
      onDone: () => ended(),
    }),
  );
  const coverUp = useEffectEvent(() => reveal.reset());
  useEffect(() => {
    if (!grant) return undefined;
    const running = begin(grant);
    drive.current = running;
    return () => {
      running.stop();
      drive.current = null;
      setStarted(false);
      coverUp();
    };
  }, [grant]);
  useEffect(() => drive.current?.setPaused(paused), [paused]);
  useEffect(() => drive.current?.setMuted(muted), [muted]);

  return (
    <View style={styles.clip}>
      {grant && started && (!hasCover || coverState === 'there') && (
        // Faint, but not invisible: nothing that can't be seen at all is drawn.
        <View style={[StyleSheet.absoluteFill, !hasCover && !reveal.revealed && styles.faint]}>
          <VideoSurface
            player={grant.player}
            contentFit={fit}
            surfaceType="textureView"
            style={StyleSheet.absoluteFill}
            onFirstFrame={reveal.noteFrame}
          />
        </View>
      )}
      {hasCover && (
        <Animated.View style={[StyleSheet.absoluteFill, { opacity: reveal.opacity }]}>
          <FastImage
            source={{ uri: cover }}
            resizeMode={fit}
            onLoad={() => setCoverState('there')}
            onError={() => setCoverState('failed')}
            style={StyleSheet.absoluteFill}
          />
        </Animated.View>
      )}
    </View>
  );
});

/** A player of the pool while this clip is the newest that shows its video. */
function useBorrowed(pool: ClipPool, uri: string): Grant | null {
  const [granted, setGranted] = useState<Grant | null>(null);
  const [newest, setNewest] = useState(false);
  useEffect(() => {
    let mine: Grant | null = null;
    let over = false;
    const claimant = { set: (now: boolean) => !over && setNewest(now) };
    const claim = (grant: Grant) => {
      if (over) return;
      mine = grant;
      setGranted(grant);
      pool.claim(grant.player, claimant);
    };
    const grant = pool.take(uri, claim);
    if (grant) claim(grant);
    return () => {
      over = true;
      pool.cancel(claim);
      if (mine) pool.release(mine.player, claimant);
      setGranted(null);
      setNewest(false);
    };
  }, [pool, uri]);
  return newest ? granted : null;
}

const COVERED = { from: null, drawn: false, gone: false };

/** The cover goes once the video moves, and is back before the player is. */
function useReveal(leaving: boolean) {
  const opacity = useAnimatedValue(1);
  const [revealed, setRevealed] = useState(false);
  const seen = useRef<{ from: number | null; drawn: boolean; gone: boolean }>(COVERED);

  useEffect(() => {
    seen.current = { ...seen.current, from: null };
    if (!leaving) return;
    seen.current.gone = false;
    Animated.timing(opacity, { toValue: 1, duration: FADE_MS.back, useNativeDriver: NATIVE }).start();
  }, [leaving, opacity]);

  return {
    opacity,
    revealed,
    noteFrame() {
      seen.current = { ...seen.current, drawn: true };
    },
    follow(seconds: number) {
      if (seen.current.gone || leaving) return;
      const from = Math.min(seconds, seen.current.from ?? seconds);
      const gone = seconds - from >= (seen.current.drawn ? MOVED_S.drawn : MOVED_S.anyway);
      seen.current = { ...seen.current, from, gone };
      if (!gone) return;
      setRevealed(true);
      Animated.timing(opacity, { toValue: 0, duration: FADE_MS.out, useNativeDriver: NATIVE }).start();
    },
    reset() {
      seen.current = COVERED;
      opacity.stopAnimation();
      opacity.setValue(1);
      setRevealed(false);
    },
  };
}

const styles = StyleSheet.create({
  clip: { ...StyleSheet.absoluteFill, overflow: 'hidden', pointerEvents: 'none' },
  faint: { opacity: 0.01 },
});
