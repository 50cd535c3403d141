import { VideoView, createVideoPlayer as createNativePlayer } from 'expo-video';
import type { VideoPlayer as NativePlayer, VideoSource } from 'expo-video';
import type { StyleProp, ViewStyle } from 'react-native';
import { onActivity } from './appState';
import { onHeadphonesGone } from './headphones';
import type { LoadedPicture } from './picture';
import { useNewestSurface } from './videoSurfaces';

export type VideoStatus = 'idle' | 'loading' | 'readyToPlay' | 'error';

export interface VideoEvents {
  timeUpdate: { currentTime: number; bufferedPosition: number };
  /** Told at the end, and on each loop. */
  playToEnd: object;
  playingChange: { isPlaying: boolean };
  statusChange: { status: VideoStatus; error?: string };
  sourceChange: { uri: string | null };
}

/** Plays whether or not a view shows it. Times are seconds. */
export interface VideoPlayer {
  /** Setting it seeks. */
  currentTime: number;
  /** 0 until it is known. */
  readonly duration: number;
  readonly playing: boolean;
  /** The phone or the browser has paused it by itself, as for a call; `play` goes on. */
  readonly held: boolean;
  readonly status: VideoStatus;
  /** How far the video is loaded; 0 when not even the present position is. */
  readonly bufferedPosition: number;
  loop: boolean;
  muted: boolean;
  /** 0 to 1. */
  volume: number;
  /** The pitch stays. */
  playbackRate: number;
  /** Time between two `timeUpdate` events; 0 for none. */
  timeUpdateInterval: number;
  /** How far a seek may miss its target, in exchange for speed. */
  seekTolerance: number;
  play(): void;
  pause(): void;
  /** Takes another video, or none. Keeps playing when it played. */
  replace(uri: string | null): void;
  /** Answers the function that ends the listening. */
  on<Name extends keyof VideoEvents>(name: Name, listener: (event: VideoEvents[Name]) => void): () => void;
  /**
   * Pictures of the video at these times, in their order, for `PictureView`. Where they come one by one, `onPart`
   * hears of those that are there, and answers whether the others are still wanted.
   */
  frames(
    times: number[],
    maxWidth: number,
    onPart?: (taken: LoadedPicture[]) => boolean,
  ): Promise<LoadedPicture[]>;
  /** Ends the player for good. */
  release(): void;
}

export interface VideoPlayerOptions {
  /** Seconds to load ahead. */
  bufferAhead?: number;
}

export interface VideoSurfaceProps {
  player: VideoPlayer;
  contentFit?: 'cover' | 'contain';
  /** The platform's own buttons and bar. */
  controls?: boolean;
  surfaceType?: 'textureView' | 'surfaceView';
  style?: StyleProp<ViewStyle>;
  /** A picture of the video has been drawn in this surface. */
  onFirstFrame?: () => void;
}

/** Whether videos go on when the app is left, until somebody pauses them. */
export const PLAYS_ON: boolean = false;

/** Remote videos are kept in the phone's video cache. */
export function createVideoPlayer(uri: string | null, options: VideoPlayerOptions = {}): VideoPlayer {
  return new PhonePlayer(uri, options);
}

/** Shows a player's picture. Of several surfaces with one player the newest has the picture. */
export function VideoSurface({
  player,
  contentFit,
  controls,
  surfaceType,
  style,
  onFirstFrame,
}: VideoSurfaceProps) {
  const newest = useNewestSurface(player);
  return (
    <VideoView
      player={newest ? (player as PhonePlayer).native : null}
      contentFit={contentFit ?? 'cover'}
      nativeControls={controls ?? false}
      surfaceType={surfaceType ?? 'textureView'}
      fullscreenOptions={{ enable: false }}
      style={style}
      onFirstFrameRender={onFirstFrame}
    />
  );
}

function source(uri: string | null): VideoSource {
  return uri ? { uri, useCaching: /^https?:/i.test(uri) } : null;
}

/** The phone pauses a video and says that the app leaves the front at the same time, in either order. */
const LEAVING_MS = 500;

class PhonePlayer implements VideoPlayer {
  readonly native: NativePlayer;
  /** It has played, and nobody here has paused it since. */
  private hasPlayed = false;
  private restsSince = 0;
  private leftAt = 0;
  private readonly stopListening = onHeadphonesGone(() => {
    if (!this.native.muted) this.native.pause();
  });
  private readonly stopFollowing = onActivity((now) => {
    if (now === 'active') this.comeBack();
    else this.leftAt = performance.now();
  });

  constructor(uri: string | null, { bufferAhead }: VideoPlayerOptions) {
    this.native = createNativePlayer(source(uri));
    this.native.preservesPitch = true;
    if (bufferAhead) this.native.bufferOptions = { preferredForwardBufferDuration: bufferAhead };
    this.native.addListener('playingChange', ({ isPlaying }) => {
      // Told late, it may be over.
      if (isPlaying && this.native.playing) this.hasPlayed = true;
      if (!isPlaying) this.restsSince = performance.now();
    });
  }

  /** The package lets no video go on that it has paused as the app was left. What a call had paused before rests. */
  private comeBack() {
    if (this.held && Math.abs(this.restsSince - this.leftAt) < LEAVING_MS) this.native.play();
  }

  get currentTime() {
    return this.native.currentTime;
  }
  set currentTime(seconds) {
    this.native.currentTime = seconds;
  }
  get duration() {
    const { duration } = this.native;
    return Number.isFinite(duration) && duration > 0 ? duration : 0;
  }
  get playing() {
    return this.native.playing;
  }
  get held() {
    const { playing, status } = this.native;
    return this.hasPlayed && !playing && status === 'readyToPlay';
  }
  get status() {
    return this.native.status;
  }
  get bufferedPosition() {
    return Math.max(0, this.native.bufferedPosition);
  }
  get loop() {
    return this.native.loop;
  }
  set loop(on) {
    this.native.loop = on;
  }
  get muted() {
    return this.native.muted;
  }
  set muted(on) {
    this.native.muted = on;
  }
  get volume() {
    return this.native.volume;
  }
  set volume(volume) {
    this.native.volume = volume;
  }
  get playbackRate() {
    return this.native.playbackRate;
  }
  set playbackRate(rate) {
    this.native.playbackRate = rate;
  }
  get timeUpdateInterval() {
    return this.native.timeUpdateEventInterval;
  }
  set timeUpdateInterval(seconds) {
    this.native.timeUpdateEventInterval = seconds;
  }
  get seekTolerance() {
    return this.native.seekTolerance.toleranceBefore ?? 0;
  }
  set seekTolerance(seconds) {
    this.native.seekTolerance = { toleranceBefore: seconds, toleranceAfter: seconds };
  }

  play() {
    this.native.play();
  }

  pause() {
    this.hasPlayed = false;
    this.native.pause();
  }

  replace(uri: string | null) {
    this.hasPlayed = false;
    this.native.replace(source(uri), true);
  }

  on<Name extends keyof VideoEvents>(name: Name, listener: (event: VideoEvents[Name]) => void) {
    const tell = listener as (event: VideoEvents[keyof VideoEvents]) => void;
    const subscription = subscribe(this.native, name, tell);
    return () => subscription.remove();
  }

  async frames(times: number[], maxWidth: number) {
    return this.native.generateThumbnailsAsync(times, { maxWidth });
  }

  release() {
    this.stopListening();
    this.stopFollowing();
    this.native.release();
  }
}

function subscribe(
  native: NativePlayer,
  name: keyof VideoEvents,
  tell: (event: VideoEvents[keyof VideoEvents]) => void,
): { remove(): void } {
  switch (name) {
    case 'playToEnd':
      return native.addListener('playToEnd', () => tell({}));
    case 'statusChange':
      return native.addListener('statusChange', ({ status, error }) =>
        tell({ status, error: error?.message }),
      );
    case 'sourceChange':
      return native.addListener('sourceChange', ({ source: loaded }) => tell({ uri: addressOf(loaded) }));
    default:
      return native.addListener(name, tell);
  }
}

function addressOf(loaded: VideoSource): string | null {
  if (typeof loaded === 'string') return loaded;
  return (typeof loaded === 'object' && loaded?.uri) || null;
}
