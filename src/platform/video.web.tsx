import { useEffectEvent, useLayoutEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { ON_IPHONE } from './iphone';
import { giveBack, knownLength, onNextTouch, playOrWait, takeElement, unload } from './mediaElement';
import type { LoadedPicture } from './picture';
import type { VideoEvents, VideoPlayer, VideoPlayerOptions, VideoStatus, VideoSurfaceProps } from './video';
import { takeFrames } from './videoFrames';
import { useNewestSurface } from './videoSurfaces';

export const PLAYS_ON: boolean = true;

/** The browser decides itself how much it loads ahead. */
export function createVideoPlayer(uri: string | null, _options: VideoPlayerOptions = {}): VideoPlayer {
  return new BrowserPlayer(uri);
}

/** The player's one video element moves into the newest surface. */
export function VideoSurface({
  player,
  contentFit = 'cover',
  controls = false,
  style,
  onFirstFrame,
}: VideoSurfaceProps) {
  const host = useRef<View>(null);
  const newest = useNewestSurface(player);
  const drawn = useEffectEvent(() => onFirstFrame?.());
  useLayoutEffect(() => {
    if (!newest) return;
    // On the web a view is its element.
    return (player as BrowserPlayer).showIn(
      host.current as unknown as HTMLElement,
      { contentFit, controls },
      drawn,
    );
  }, [player, newest, contentFit, controls]);
  return <View ref={host} style={[styles.surface, style]} />;
}

class BrowserPlayer implements VideoPlayer {
  seekTolerance = 0;
  private element = takeElement('video');
  private readonly released = new AbortController();
  private readonly listeners = new Map<keyof VideoEvents, Set<(event: never) => void>>();
  private uri: string | null = null;
  private wanted = false;
  /** It has played, and nobody here has paused it since. */
  private hasPlayed = false;
  private silenced = false;
  private seeking = false;
  private interval = 0;
  private ticking: ReturnType<typeof setInterval> | undefined;
  private lastStatus: VideoStatus = 'idle';
  private stopWaiting = () => {};

  constructor(uri: string | null) {
    const { element } = this;
    element.playsInline = true;
    element.preload = 'auto';
    element.disablePictureInPicture = true;
    element.style.cssText = 'display:block;width:100%;height:100%';
    this.listen();
    this.replace(uri);
  }

  get currentTime() {
    return this.element.currentTime;
  }
  set currentTime(seconds) {
    // Before anything is loaded the video stands at its start already: no seek will come.
    this.seeking = seconds > 0 || this.element.readyState > 0;
    if (this.seekTolerance > 0 && 'fastSeek' in this.element) this.element.fastSeek(seconds);
    else this.element.currentTime = seconds;
  }
  get duration() {
    return knownLength(this.element);
  }
  get playing() {
    return !this.element.paused && !this.element.ended;
  }
  get held() {
    return this.hasPlayed && this.element.paused && !this.element.ended;
  }
  get status() {
    return this.lastStatus;
  }
  get bufferedPosition() {
    const { buffered, currentTime } = this.element;
    for (let i = 0; i < buffered.length; i += 1) {
      if (buffered.start(i) <= currentTime && currentTime <= buffered.end(i)) return buffered.end(i);
    }
    return 0;
  }
  get loop() {
    return this.element.loop;
  }
  set loop(on) {
    this.element.loop = on;
  }
  get muted() {
    return this.element.muted && !this.silenced;
  }
  set muted(on) {
    this.silenced = false;
    this.stopWaiting();
    this.element.muted = on;
    // The browser pauses a video that gets its sound before the user has touched the page.
    if (!on && this.wanted && this.element.paused && !this.element.ended) this.play();
  }
  get volume() {
    return this.element.volume;
  }
  set volume(volume) {
    this.element.volume = Math.max(0, Math.min(1, volume));
  }
  get playbackRate() {
    return this.element.playbackRate;
  }
  set playbackRate(rate) {
    this.element.defaultPlaybackRate = rate;
    this.element.playbackRate = rate;
  }
  get timeUpdateInterval() {
    return this.interval;
  }
  set timeUpdateInterval(seconds) {
    this.interval = seconds;
    this.tick();
  }

  play() {
    if (this.released.signal.aborted) return;
    this.wanted = true;
    if (!this.uri) return;
    playOrWait(this.element, () => this.playSilently());
  }

  pause() {
    this.wanted = false;
    this.hasPlayed = false;
    this.stopWaiting();
    this.element.pause();
  }

  replace(uri: string | null) {
    if (this.released.signal.aborted) return;
    this.uri = uri;
    this.seeking = false;
    this.hasPlayed = false;
    if (!uri) {
      unload(this.element);
      this.emit('sourceChange', { uri });
      return;
    }
    this.element.src = uri;
    // Else an iPhone shows nothing of a video at rest.
    if (ON_IPHONE) this.element.load();
    if (this.wanted) this.play();
  }

  on<Name extends keyof VideoEvents>(name: Name, listener: (event: VideoEvents[Name]) => void) {
    const told = this.listeners.get(name) ?? new Set();
    this.listeners.set(name, told.add(listener));
    return () => {
      told.delete(listener);
    };
  }

  async frames(times: number[], maxWidth: number, onPart?: (taken: LoadedPicture[]) => boolean) {
    return this.uri ? takeFrames(this.uri, times, maxWidth, onPart) : [];
  }

  release() {
    if (this.released.signal.aborted) return;
    this.released.abort();
    this.stopWaiting();
    clearInterval(this.ticking);
    this.listeners.clear();
    this.element.remove();
    this.element = giveBack(this.element);
  }

  /** Takes the picture into a surface until the answered function is called. */
  showIn(
    host: HTMLElement,
    look: { contentFit: 'cover' | 'contain'; controls: boolean },
    onFrame: () => void,
  ) {
    const { element } = this;
    const shown = new AbortController();
    element.style.objectFit = look.contentFit;
    element.controls = look.controls;
    host.append(element);
    const drawn = () => {
      // The frame is on the screen when the frame after it begins.
      requestAnimationFrame(() => requestAnimationFrame(() => !shown.signal.aborted && onFrame()));
    };
    if (element.readyState >= HTMLMediaElement.HAVE_CURRENT_DATA) drawn();
    element.addEventListener('loadeddata', drawn, { signal: shown.signal });
    return () => {
      shown.abort();
      // A video that leaves the page is paused by the browser.
      if (element.parentNode === host) park(element, this.released.signal.aborted);
    };
  }

  /** Until the user touches the page, it plays without its sound. */
  private playSilently() {
    if (!this.wanted || this.element.muted) return;
    this.silenced = true;
    this.element.muted = true;
    this.stopWaiting = onNextTouch(() => {
      if (this.silenced) this.muted = false;
    });
    playOrWait(this.element, () => {});
  }

  private listen() {
    const { element } = this;
    const { signal } = this.released;
    const hear = (name: keyof HTMLMediaElementEventMap, act: () => void) =>
      element.addEventListener(name, act, { signal });
    const playingChanged = () => {
      this.tick();
      this.emit('playingChange', { isPlaying: this.playing });
    };
    hear('loadstart', () => {
      this.setStatus('loading');
      this.emit('sourceChange', { uri: this.uri });
    });
    hear('canplay', () => this.setStatus('readyToPlay'));
    hear('playing', () => {
      // Told late, it may be over.
      if (!element.paused) this.hasPlayed = true;
      this.setStatus('readyToPlay');
    });
    hear('waiting', () => this.setStatus('loading'));
    hear('emptied', () => this.setStatus('idle'));
    hear('error', () => this.setStatus('error', element.error?.message || 'Video failed'));
    hear('play', playingChanged);
    hear('pause', playingChanged);
    hear('seeking', () => {
      // Nobody asked for this seek: the video has begun its next round.
      if (!this.seeking && element.loop && !element.paused && element.currentTime < 0.05)
        this.emit('playToEnd', {});
    });
    hear('seeked', () => {
      this.seeking = false;
    });
    hear('ended', () => {
      this.tellTime();
      playingChanged();
      this.emit('playToEnd', {});
    });
  }

  private setStatus(status: VideoStatus, error?: string) {
    if (status === this.lastStatus) return;
    this.lastStatus = status;
    this.emit('statusChange', { status, error });
  }

  private tick() {
    clearInterval(this.ticking);
    if (this.interval > 0 && this.playing)
      this.ticking = setInterval(() => this.tellTime(), this.interval * 1000);
  }

  private tellTime() {
    if (this.interval === 0 || this.element.readyState < HTMLMediaElement.HAVE_CURRENT_DATA) return;
    this.emit('timeUpdate', { currentTime: this.currentTime, bufferedPosition: this.bufferedPosition });
  }

  private emit<Name extends keyof VideoEvents>(name: Name, event: VideoEvents[Name]) {
    [...(this.listeners.get(name) ?? [])].forEach((listener) => listener(event as never));
  }
}

let parking: HTMLElement | null = null;

/** Videos that play while no surface shows them wait in a corner that nobody sees. */
function park(element: HTMLElement, released: boolean) {
  if (released) {
    element.remove();
    return;
  }
  if (!parking) {
    parking = document.createElement('div');
    parking.ariaHidden = 'true';
    parking.inert = true;
    parking.style.cssText =
      'position:fixed;width:1px;height:1px;overflow:hidden;opacity:0;pointer-events:none';
    document.body.append(parking);
  }
  parking.append(element);
}

const styles = StyleSheet.create({ surface: { overflow: 'hidden' } });
