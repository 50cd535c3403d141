import type { PostView } from '#/api/postView';
import { playUri, type PlaybackEvent, type PlaybackHandle } from '#/lib/voice/audio';
import { createStore, type Store } from '#/lib/store';
import { mediaUrl } from '#/media';

export interface CardPlaybackState {
  playing: boolean;
  /** 0 to 1. */
  played: number;
  /** Seconds. */
  left: number;
}

export interface CardPlayback {
  state: Store<CardPlaybackState>;
  start: (offset?: number) => void;
  pause: () => void;
  /** To a fraction of the length; starts there when nothing plays. */
  seek: (fraction: number) => void;
  setSpeed: (speed: number) => void;
  /** What the card does with the news. Answers what ends the playback with the card. */
  attach: (owner: Owner) => () => void;
}

interface Owner {
  onListen: (fraction: number) => void;
  /** The natural end. */
  onFinish: () => void;
}

const START_GUARD_MS = 1200;
const SEEK_GUARD_MS = 800;
const NEAR_S = 0.35;

/** One card's part in the app's only playback. */
export function createCardPlayback({ mediaId, durationSec }: PostView): CardPlayback {
  const atRest = { playing: false, played: 0, left: durationSec };
  const state = createStore<CardPlaybackState>(atRest);
  let owner: Owner | null = null;
  let handle: PlaybackHandle | null = null;
  /** What comes from an earlier start than this one is old news. */
  let run = 0;
  let speed = 1;
  let length = durationSec;
  /** The player reports old positions for a moment after it was sent elsewhere. */
  let guard: { target: number; until: number } | null = null;

  const lengthNow = () => length || durationSec || 0;
  const standAt = (seconds: number, playing: boolean) => {
    const whole = lengthNow();
    const left = Math.max(0, Math.round(whole - seconds));
    state.set({ playing, played: whole > 0 ? Math.min(1, seconds / whole) : 0, left });
  };

  function take(event: PlaybackEvent) {
    if (event.didJustFinish) owner?.onListen(1);
    if (event.interrupted || event.didJustFinish) {
      run += 1;
      guard = null;
      handle = null;
      state.set(atRest);
      if (event.didJustFinish) owner?.onFinish();
      return;
    }
    const { currentTime = 0, duration } = event;
    if (duration) length = duration;
    if (guard) {
      if (Date.now() < guard.until && Math.abs(currentTime - guard.target) > NEAR_S) return;
      guard = null;
    }
    const whole = duration || durationSec || 0;
    if (whole > 0) owner?.onListen(currentTime / whole);
    standAt(currentTime, true);
  }

  async function start(offset = 0) {
    run += 1;
    const mine = run;
    // The engine stops what this card played before.
    handle = null;
    guard = offset > 0 ? { target: offset, until: Date.now() + START_GUARD_MS } : null;
    standAt(offset, true);
    const options = { rate: speed, startAt: offset };
    const started = await playUri(mediaUrl(mediaId), (event) => mine === run && take(event), options);
    if (mine !== run) {
      void started.stop();
      return;
    }
    if (started.inert) state.set(atRest);
    else handle = started;
  }

  function pause() {
    run += 1;
    guard = null;
    void handle?.stop();
    handle = null;
    state.set((held) => ({ ...held, playing: false }));
  }

  return {
    state,
    start: (offset) => void start(offset),
    pause,
    seek(fraction) {
      if (!mediaId) return;
      const target = Math.min(1, Math.max(0, fraction)) * lengthNow();
      if (!handle || !state.get().playing) {
        void start(target);
        return;
      }
      guard = { target, until: Date.now() + SEEK_GUARD_MS };
      handle.seekTo(target);
      standAt(target, true);
    },
    setSpeed(next) {
      speed = next;
      handle?.setRate(next);
    },
    attach(next) {
      owner = next;
      return () => {
        owner = null;
        pause();
      };
    },
  };
}
