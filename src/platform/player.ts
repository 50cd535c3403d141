import type { AudioPlayer } from 'expo-audio';
import { activity } from './appState';
import { audioModule } from './audioModule';
import { callMode } from './callMode';
import { onHeadphonesGone } from './headphones';
import { Unavailable } from './unavailable';

/** What a sound tells about itself, about every `statusMs` while it plays and at every change. */
export interface SoundStatus {
  /** Position in seconds. */
  currentTime: number;
  /** Length in seconds; 0 until it is known, and for a source that doesn't say. */
  duration: number;
  playing: boolean;
  isLoaded: boolean;
  isBuffering: boolean;
  /** True on the one status that tells the end. */
  didJustFinish: boolean;
  error: string | null;
}

export interface Sound {
  play(): void;
  pause(): void;
  seekTo(seconds: number): void;
  /** Faster or slower at the same pitch. */
  setRate(rate: number): void;
  /** Answers the function that ends the listening. */
  onStatus(listener: (status: SoundStatus) => void): () => void;
  /** Ends the sound for good; every later call does nothing. */
  release(): void;
}

/** By then the app knows whether it has left the front. */
const LEAVING_MS = 500;

export function soundAvailable(): boolean {
  return audioModule() !== null;
}

/** Loads the sound at an address and leaves it paused at its start. Throws when it can't be made. */
export function createSound(uri: string, statusMs = 100): Sound {
  const found = audioModule();
  if (!found) throw new Unavailable('Sound is');
  return new PhoneSound(found.createAudioPlayer({ uri }, { updateInterval: statusMs }));
}

/** Sound plays also while the phone is set to silent; recording is allowed or not. */
export async function setAudioMode(mode: { allowsRecording: boolean }): Promise<void> {
  // The package would end a call's own mode, and put the call on the loudspeaker.
  if (callMode.on) return;
  await audioModule()?.setAudioModeAsync({ playsInSilentMode: true, allowsRecording: mode.allowsRecording });
}

class PhoneSound implements Sound {
  private player: AudioPlayer | null;
  private readonly stopListening = onHeadphonesGone(() => this.pause());
  private hasPlayed = false;
  private resting: ReturnType<typeof setTimeout> | undefined;

  constructor(player: AudioPlayer) {
    this.player = player;
  }

  play() {
    this.player?.play();
  }

  pause() {
    this.player?.pause();
  }

  seekTo(seconds: number) {
    this.player?.seekTo(seconds).catch(() => {
      // A seek that is overtaken by a release has nothing left to move.
    });
  }

  setRate(rate: number) {
    if (!this.player) return;
    this.player.shouldCorrectPitch = true;
    this.player.setPlaybackRate(rate, 'high');
  }

  onStatus(listener: (status: SoundStatus) => void) {
    const subscription = this.player?.addListener('playbackStatusUpdate', (status) => {
      if (status.playing) this.hasPlayed = true;
      else if (this.hasPlayed) this.rests();
      listener({
        currentTime: status.currentTime,
        duration: Number.isFinite(status.duration) ? status.duration : 0,
        playing: status.playing,
        isLoaded: status.isLoaded,
        isBuffering: status.isBuffering,
        didJustFinish: status.didJustFinish,
        error: status.error ?? null,
      });
    });
    return () => subscription?.remove();
  }

  /**
   * The package plays on what it has paused as soon as the app comes to the front, even over the call that it was
   * paused for. So it forgets what falls silent while the app is in front: that waits for its listener.
   */
  private rests() {
    clearTimeout(this.resting);
    this.resting = setTimeout(() => {
      const { player } = this;
      if (player?.isLoaded && !player.playing && activity() === 'active') player.remove();
    }, LEAVING_MS);
  }

  release() {
    const player = this.player;
    this.player = null;
    if (!player) return;
    this.stopListening();
    clearTimeout(this.resting);
    player.pause();
    player.remove();
    // `remove` only forgets the player; the native one and its decoder go with this.
    player.release();
  }
}
