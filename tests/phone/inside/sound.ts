/*
 * Plays and records without audio: a player's position moves by a timer, and a recorder hands out
 * a copy of a ready voice file. Playing, pausing, seeking and the timer's steps change the
 * player's fields and then tell its listeners the new status. Players add themselves to a shared
 * list, in which a test finds the one that is playing.
 */
import { later, stop } from './engine';
import { SharedObject } from './expoObjects';
import { host } from './host';

/** Of every sound. */
export const SOUND_S = 30;
const STATUS_MS = 100;

/** Every sound that the app has made, the newest last. */
export const sounds: AudioPlayer[] = [];

/** Nothing is heard, but its time goes on. */
export class AudioPlayer extends SharedObject {
  currentTime = 0;
  duration = SOUND_S;
  playing = false;
  isLoaded = true;
  /** Where it was sent, in seconds. */
  readonly seeks: number[] = [];
  private ticking = -1;

  constructor(readonly source: { uri?: string } | null) {
    super();
    // The player stays in the list after remove, which only stops it.
    sounds.push(this);
  }
  play() {
    this.change(true);
  }
  pause() {
    this.change(false);
  }
  async seekTo(seconds: number) {
    this.seeks.push(seconds);
    this.currentTime = seconds;
    this.tell();
  }
  remove() {
    this.change(false);
  }

  private change(playing: boolean) {
    // A second play must not start a second timer, or the time would run twice as fast.
    if (playing === this.playing) return;
    this.playing = playing;
    stop(this.ticking);
    if (playing) this.tick();
    this.tell();
  }
  private tick() {
    this.ticking = later(() => {
      this.currentTime = Math.min(this.duration, this.currentTime + STATUS_MS / 1000);
      // At 29.95 s the next step gives 30, not 30.05; no further timer is set, and playing is
      // false before the status goes out.
      if (this.currentTime < this.duration) this.tick();
      else this.playing = false;
      this.tell();
    }, STATUS_MS);
  }
  private tell() {
    const { currentTime, duration, playing, isLoaded } = this;
    const didJustFinish = currentTime >= duration;
    // Taken now but sent later, so listeners get the state as it was at this change.
    const status = { currentTime, duration, playing, isLoaded, isBuffering: false, didJustFinish };
    later(() => this.emit('playbackStatusUpdate', status));
  }
}

/** Hears a voice that is there already. */
export class AudioRecorder extends SharedObject {
  uri: string | null = null;
  private isReady = false;
  /**
   * 0 means that nothing is being recorded; otherwise the host's time at the start.
   */
  private since = 0;

  async prepareToRecordAsync() {
    this.isReady = true;
  }
  record() {
    this.since = host.now();
  }
  async stop() {
    const folder = `${host.folder}/cache/Audio`;
    host.files.makeFolder(folder);
    // The time in the name keeps one take from overwriting another.
    const path = `${folder}/take${host.now()}.m4a`;
    host.files.copy(host.voice, path);
    this.uri = `file://${path}`;
    this.isReady = false;
    this.since = 0;
    return { url: this.uri };
  }
  getStatus() {
    const durationMillis = this.since > 0 ? host.now() - this.since : 0;
    return { canRecord: this.isReady, isRecording: this.since > 0, durationMillis, metering: -20 };
  }
}
