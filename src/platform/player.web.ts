import { giveBack, knownLength, onNextTouch, playOrWait, takeElement } from './mediaElement';
import type { Sound, SoundStatus } from './player';

const CHANGES = [
  'loadedmetadata',
  'durationchange',
  'canplay',
  'waiting',
  'playing',
  'pause',
  'seeked',
] as const;

export function soundAvailable(): boolean {
  return typeof Audio !== 'undefined';
}

export function createSound(uri: string, statusMs = 100): Sound {
  return new BrowserSound(uri, statusMs);
}

/** A browser plays and records side by side, and knows no silent switch. */
export async function setAudioMode(_mode: { allowsRecording: boolean }): Promise<void> {}

class BrowserSound implements Sound {
  private element = takeElement('audio');
  private readonly listeners = new Set<(status: SoundStatus) => void>();
  private readonly ended = new AbortController();
  private ticking: ReturnType<typeof setInterval> | undefined;
  private stopWaiting = () => {};

  constructor(uri: string, statusMs: number) {
    const { element } = this;
    const { signal } = this.ended;
    // At its end an element pauses as well, and then tells the end.
    const tell = () => void (element.ended || this.tell());
    CHANGES.forEach((name) => element.addEventListener(name, tell, { signal }));
    element.addEventListener('ended', () => this.tell({ didJustFinish: true }), { signal });
    element.addEventListener('error', () => this.tell({ error: element.error?.message || 'Sound failed' }), {
      signal,
    });
    element.addEventListener(
      'playing',
      () => {
        clearInterval(this.ticking);
        this.ticking = setInterval(
          () => (element.paused ? clearInterval(this.ticking) : this.tell()),
          statusMs,
        );
      },
      { signal },
    );
    element.preload = 'auto';
    element.src = uri;
  }

  play() {
    if (this.ended.signal.aborted) return;
    this.stopWaiting();
    playOrWait(this.element, () => {
      this.stopWaiting = onNextTouch(() => this.play());
    });
  }

  pause() {
    this.stopWaiting();
    this.element.pause();
  }

  seekTo(seconds: number) {
    this.element.currentTime = seconds;
  }

  setRate(rate: number) {
    this.element.preservesPitch = true;
    this.element.playbackRate = rate;
  }

  onStatus(listener: (status: SoundStatus) => void) {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  release() {
    if (this.ended.signal.aborted) return;
    this.ended.abort();
    this.stopWaiting();
    clearInterval(this.ticking);
    this.listeners.clear();
    this.element = giveBack(this.element);
  }

  private tell(change: Partial<SoundStatus> = {}) {
    const { element } = this;
    const status: SoundStatus = {
      currentTime: element.currentTime,
      duration: knownLength(element),
      // Safari may take a recording to be over that it still plays; at its true end, it pauses.
      playing: !element.paused,
      isLoaded: element.readyState >= HTMLMediaElement.HAVE_FUTURE_DATA,
      isBuffering: !element.paused && element.readyState < HTMLMediaElement.HAVE_FUTURE_DATA,
      didJustFinish: false,
      error: null,
      ...change,
    };
    [...this.listeners].forEach((listener) => listener(status));
  }
}
