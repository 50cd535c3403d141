import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import { Animated, Easing } from 'react-native';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import type { MomentPost } from '#/contract/moments';
import { guarded } from '#/lib/guarded';
import { stopActivePlayback } from '#/lib/voice/audio';
import type { VideoPlayer } from '#/platform/video';
import type { TimeHandle } from '../scrubber/TimeText';
import { useHushed } from '../useHushed';

const SLIDE_MS = 110;
const SEEK_EVERY_MS = 90;

/** A video on a page of its own: what plays it, and what its bar and its time show. */
export function useMomentVideo({ duration_s }: MomentPost, startAt = 0) {
  const player = useRef<VideoPlayer | null>(null);
  const length = useRef(duration_s || 0);
  const label = useRef<TimeHandle | null>(null);
  const scrub = useRef({ on: false, resume: false, soughtAt: 0 });
  const progress = useAnimatedValue(duration_s > 0 ? Math.min(1, startAt / duration_s) : 0);
  const [paused, setPaused] = useState(false);
  const waits = useHushed();
  const rests = useRef(false);
  useEffect(() => {
    rests.current = paused || waits;
  }, [paused, waits]);

  const play = (on: boolean) => guarded(() => (on ? player.current?.play() : player.current?.pause()));
  const goOn = useEffectEvent(() => !paused && play(true));
  useEffect(() => {
    if (!waits || paused) return undefined;
    play(false);
    return () => void goOn();
  }, [waits, paused]);

  function seek(fraction: number) {
    if (!length.current) return;
    const time = fraction * length.current;
    scrub.current.soughtAt = Date.now();
    guarded(() => {
      if (player.current) player.current.currentTime = time;
    });
    label.current?.set(time);
  }

  return {
    paused,
    progress,
    holdLabel: useCallback((shown: TimeHandle | null) => {
      label.current = shown;
    }, []),
    onPlayer: useCallback((made: VideoPlayer) => {
      player.current = made;
      // A video that didn't come is asked for again, with a new player.
      if (rests.current) guarded(() => made.pause());
      // A voice beneath its page, as in a chat, would be heard with it.
      else stopActivePlayback();
    }, []),
    onProgress(fraction: number, seconds: number, duration: number) {
      if (duration > 0) length.current = duration;
      if (scrub.current.on) return;
      Animated.timing(progress, {
        toValue: fraction,
        duration: SLIDE_MS,
        easing: Easing.linear,
        useNativeDriver: false,
      }).start();
      label.current?.set(seconds);
    },
    /** Answers whether it plays now. */
    toggle() {
      const rests = paused || player.current?.held === true;
      play(rests);
      setPaused(!rests);
      return rests;
    },
    stop: () => play(false),
    scrubber: {
      onScrubStart() {
        scrub.current = { on: true, resume: !paused, soughtAt: 0 };
        play(false);
      },
      onScrub(fraction: number) {
        label.current?.set(fraction * length.current);
        if (Date.now() - scrub.current.soughtAt >= SEEK_EVERY_MS) seek(fraction);
      },
      onScrubEnd(fraction: number) {
        seek(fraction);
        scrub.current.on = false;
        if (scrub.current.resume) play(true);
      },
    },
  };
}
