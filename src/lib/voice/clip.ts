import { mediaUrl } from '#/media';
import { createStore, type Store } from '../store';
import { playUri, type PlaybackEvent, type PlaybackHandle, type PlaybackOptions } from './audio';
import { giveMic } from './micLock';

/** A file on the phone or of the server, and its length as far as it is known before it plays. */
export interface ClipSound {
  uri?: string | null;
  /** Its address is made at each start, with the key that is valid then. */
  mediaId?: string | null;
  seconds: number;
}

/** Where it stands. Changes ten times a second: whatever needs only a part of it picks that part. */
export interface ClipState {
  playing: boolean;
  /** Not playing, as the phone or the browser has paused it by itself: a start goes on from its place. */
  held?: true;
  /** Seconds. */
  position: number;
  /** 0 to 1. */
  played: number;
  /** Whole seconds. */
  left: number;
}

export interface ClipRules extends Pick<PlaybackOptions, 'loop' | 'owner'> {
  /** The part that was heard, 0 to 1. */
  onHeard?: (fraction: number) => void;
  /** The natural end, once the clip is at rest. */
  onEnd?: () => void;
}

/** How a start ended: "refused" when the sound can't play now, "overtaken" by another start or a stop. */
export type ClipStart = 'plays' | 'refused' | 'overtaken';

/**
 * One owner's part in the app's only playback: a card, a bar, the preview of a recording. Any other sound of the app
 * puts it to rest, and its own sound ends with it.
 *
 *     const clip = createClip({ mediaId, seconds });
 *     const playing = useStore(clip.state, (now) => now.playing);
 */
export interface Clip {
  readonly state: Store<ClipState>;
  /** What the next start plays. */
  load(sound: ClipSound): void;
  /** From that second on; without one, from where it is held, or else from its beginning. */
  start(second?: number): Promise<ClipStart>;
  /** Silent, and its place stays on show. */
  pause(): Promise<void>;
  /** Silent, and back at its beginning. */
  stop(): Promise<void>;
  toggle(): void;
  /** To a part of its length; starts there at rest. */
  seek(fraction: number): void;
  seekTo(second: number): void;
  setRate(rate: number): void;
  release(): void;
}

export const SILENT: ClipSound = { seconds: 0 };

/** A player that was sent elsewhere reports its old place for a while. */
const START_WAIT_MS = 1_200;
const SEEK_WAIT_MS = 800;
const REACHED_S = 0.35;

export function createClip(first = SILENT, { onHeard, onEnd, ...options }: ClipRules = {}): Clip {
  let sound = first;
  /** As the player tells it. */
  let length = 0;
  let handle: PlaybackHandle | null = null;
  /** Counts starts and stops: what an older start still tells or brings is ignored. */
  let run = 0;
  let rate = 1;
  let awaited = { second: 0, until: 0 };
  const state = createStore(standing(0, first.seconds, false));

  const lengthNow = () => length || sound.seconds || 0;
  const stand = (second: number) => state.set(standing(second, lengthNow(), true));
  const rest = () => state.set(standing(0, sound.seconds, false));
  const heldAt = () => (state.get().held ? state.get().position : 0);
  const wait = (second: number, ms: number) => {
    awaited = { second, until: Date.now() + ms };
  };

  async function start(second = heldAt()): Promise<ClipStart> {
    const uri = addressOf(sound);
    if (!uri) return 'refused';
    run += 1;
    const mine = run;
    // It would be heard in what somebody records meanwhile.
    giveMic();
    // The engine stops what this clip played before.
    handle = null;
    wait(second, second > 0 ? START_WAIT_MS : 0);
    stand(second);
    const begun = await playUri(uri, (event) => mine === run && follow(event), {
      ...options,
      rate,
      startAt: second,
    });
    if (mine !== run) {
      void begun.stop();
      return 'overtaken';
    }
    if (begun.inert) {
      rest();
      return 'refused';
    }
    handle = begun;
    return 'plays';
  }

  function follow({ interrupted, held, didJustFinish, didLoop, currentTime, duration }: PlaybackEvent) {
    if (didJustFinish || didLoop) onHeard?.(1);
    if (didLoop) return stand(0);
    if (interrupted || didJustFinish) {
      run += 1;
      handle = null;
      rest();
      if (didJustFinish) onEnd?.();
      return;
    }
    if (held) return state.set((now) => (now.held ? now : { ...now, playing: false, held }));
    if (duration) length = duration;
    if (typeof currentTime !== 'number' || !hasArrived(currentTime)) return;
    if (lengthNow() > 0) onHeard?.(currentTime / lengthNow());
    stand(currentTime);
  }

  function hasArrived(second: number): boolean {
    if (Date.now() < awaited.until && Math.abs(second - awaited.second) > REACHED_S) return false;
    awaited.until = 0;
    return true;
  }

  async function pause() {
    run += 1;
    const stopped = handle;
    handle = null;
    state.set((now) => (now.playing || now.held ? { ...now, playing: false, held: undefined } : now));
    await stopped?.stop();
  }

  function stop() {
    const silent = pause();
    rest();
    return silent;
  }

  function seekTo(second: number) {
    if (!handle || state.get().held) return void start(second);
    wait(second, SEEK_WAIT_MS);
    handle.seekTo(second);
    stand(second);
  }

  return {
    state,
    load(next) {
      const { uri, mediaId, seconds } = sound;
      if (next.uri === uri && next.mediaId === mediaId && next.seconds === seconds) return;
      sound = next;
      length = 0;
      if (!state.get().playing) void stop();
    },
    start,
    pause,
    stop,
    toggle: () => void (state.get().playing ? stop() : start()),
    seek: (fraction) => seekTo(Math.min(1, Math.max(0, fraction)) * lengthNow()),
    seekTo,
    setRate(next) {
      rate = next;
      handle?.setRate(next);
    },
    release: () => void stop(),
  };
}

function addressOf({ uri, mediaId }: ClipSound): string {
  return uri || mediaUrl(mediaId) || '';
}

function standing(second: number, length: number, playing: boolean): ClipState {
  return {
    playing,
    position: second,
    played: length > 0 ? Math.min(1, second / length) : 0,
    left: Math.max(0, Math.round(length - second)),
  };
}
