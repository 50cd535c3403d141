import { createSound, setAudioMode, soundAvailable, type Sound, type SoundStatus } from '#/platform/player';
import { askMicPermission, hasMicPermission } from '#/platform/recorder';
import { clockText } from '../clockText';
import { isWithin } from '../isWithin';
import { createStore } from '../store';

/** What the owner of a playback is told. {interrupted: true} comes alone, and nothing follows it. */
export type PlaybackEvent = Partial<SoundStatus> & {
  /** In place of the end: the playback starts over. */
  didLoop?: boolean;
  /** The phone or the browser has paused it by itself, as for a call, and may let it go on by itself. */
  held?: true;
  interrupted?: true;
};

export interface PlaybackHandle {
  stop: () => Promise<void>;
  setRate: (rate: number) => void;
  seekTo: (seconds: number) => void;
  /** Nothing plays and no event follows: the start was overtaken, or there is nothing to play with. */
  inert?: true;
  /** Refused because the reel isn't in front. */
  blocked?: true;
}

export interface PlaybackOptions {
  rate?: number;
  startAt?: number;
  /** Asked at every natural end. */
  loop?: () => boolean;
  owner?: 'feed';
}

type Listener = (event: PlaybackEvent) => void;

/** What the engine itself does with the playback that runs. */
interface Playback {
  handle: PlaybackHandle;
  notifyInterrupted: () => void;
  muteNow: () => void;
}

const STATUS_MS = 100;
const MODE_LASTS_MS = 45_000;
const SEEK_TRIES_MS = 2_000;
const SEEK_REACHED = 0.35;
const STUCK_SEEK_MS = 1_200;
const WATCH_MS = 700;
const STALL_MS = 2_200;
const SLOW_START_MS = 4_500;
const REST_MS = 8_000;
const MAX_REVIVALS = 3;
const MAX_PREPARED = 4;
const FEED_STOP_MS = 450;

let modeApplied = false;
let lastModeAt = 0;
/** The phone is set to record, and nothing has played since. */
let recordingMode = false;
const running = createStore<Playback | null>(null);
let currentSound: Sound | null = null;
let generation = 0;
let feedSuspended = false;
let lastStarted = '';
/** Sounds that wait for their start, oldest first. */
const prepared = new Map<string, Sound>();
const live = new Set<Sound>();

/** Plays an address; whatever played before is interrupted. */
export async function playUri(
  uri: string,
  listener?: Listener | null,
  { rate = 1, startAt = 0, loop, owner }: PlaybackOptions = {},
): Promise<PlaybackHandle> {
  if (owner === 'feed' && feedSuspended) return { ...inert(), blocked: true };
  generation += 1;
  const mine = generation;
  interruptActive();
  if (!uri || !soundAvailable()) return inert();

  await bringModeIntoForce();
  if (mine !== generation) return inert();

  for (const sound of live) if (sound !== currentSound && !isPrepared(sound)) release(sound);
  const sound = takePrepared(uri) ?? make(uri);
  if (!sound) return inert();

  const playback = startPlayback(uri, sound, {
    listener: listener ?? (() => undefined),
    rate,
    startAt,
    loop,
  });
  running.set(playback);
  lastStarted = uri;
  return playback.handle;
}

/** Gets the sound of an address ready, so that its start is heard at once. */
export function preloadUri(uri: string): void {
  if (!uri || !soundAvailable()) return;
  if (!modeApplied) void applyMode();
  const waiting = prepared.get(uri);
  if (waiting) {
    prepared.delete(uri);
    prepared.set(uri, waiting);
    return;
  }
  if (uri === lastStarted) return;
  const sound = make(uri);
  if (!sound) return;
  prepared.set(uri, sound);
  // One that could not load, as without a network, would only hold up its start.
  guarded(() => {
    sound.onStatus(({ error }) => {
      if (!error || prepared.get(uri) !== sound) return;
      prepared.delete(uri);
      release(sound);
    });
  });
  for (const [oldest, kept] of prepared) {
    if (prepared.size <= MAX_PREPARED) break;
    prepared.delete(oldest);
    release(kept);
  }
}

export function isWarm(uri: string): boolean {
  return prepared.has(uri);
}

/** With a delay the sound pauses at once, and its owner learns of the end when the delay has run out. */
export function stopActivePlayback(delayMs = 0): void {
  // A start that still waits for the audio mode gives up as well.
  generation += 1;
  const stopped = running.get();
  if (!stopped) return;
  if (delayMs <= 0) return interruptActive();
  running.set(null);
  stopped.muteNow();
  setTimeout(() => interrupt(stopped), delayMs);
}

/** Another number once a sound was started or the app silenced: what was asked for before that comes too late. */
export const soundTurn = (): number => generation;

/** While the reel is covered it may not start anything. */
export function setFeedSuspended(suspended: boolean): void {
  if (suspended === feedSuspended) return;
  feedSuspended = suspended;
  if (suspended) stopActivePlayback(FEED_STOP_MS);
}

export async function setRecordingMode(allowsRecording: boolean): Promise<void> {
  if (!soundAvailable()) return;
  await setAudioMode({ allowsRecording }).catch(() => undefined);
  modeApplied = false;
  recordingMode = allowsRecording;
}

export function inRecordingMode(): boolean {
  return recordingMode;
}

export function isSounding(): boolean {
  return running.get() !== null;
}

/** Told whenever a playback begins. */
export function onSound(listener: () => void): () => void {
  return running.subscribe(() => isSounding() && listener());
}

/** Told whenever a playback has ended, for whatever reason. */
export function onSilence(listener: () => void): () => void {
  return running.subscribe(() => !isSounding() && listener());
}

export async function requestMicPermission(): Promise<boolean> {
  return soundAvailable() && (await askMicPermission().catch(() => false));
}

export async function micAlreadyGranted(): Promise<boolean> {
  return soundAvailable() && (await hasMicPermission().catch(() => false));
}

export function audioAvailable(): boolean {
  return soundAvailable();
}

/** 65,400 ms reads 1:05. */
export function fmtMs(ms: number | null | undefined): string {
  return clockText((ms ?? 0) / 1000);
}

interface PlaybackStart {
  listener: Listener;
  rate: number;
  startAt: number;
  loop?: () => boolean;
}

/**
 * Keeps one playback going: a seek is repeated until the player reports it, and a player that stops moving is
 * replaced by a new one.
 */
function startPlayback(
  uri: string,
  first: Sound,
  { listener, rate: startRate, startAt, loop }: PlaybackStart,
): Playback {
  let sound = first;
  let stopListening: () => void = () => undefined;
  let rate = startRate;
  let finished = false;
  let muted = false;
  let seekTarget = startAt > 0 ? startAt : 0;
  let seekUntil = Date.now() + SEEK_TRIES_MS;
  let lastPosition = -1;
  let lastProgressAt = Date.now();
  let progressed = false;
  /** "held": see `PlaybackEvent`. Only a player that has sounded can be: one that gets ready rests as well. */
  let state: 'starting' | 'sounding' | 'held' = 'starting';
  let revivals = 0;
  let watchedAt = Date.now();

  const handle: PlaybackHandle = {
    async stop() {
      finished = true;
      clearInterval(watchdog);
      if (running.get() === playback) running.set(null);
      guarded(() => sound.pause());
      letGo();
    },
    setRate(next) {
      rate = next;
      guarded(() => sound.setRate(next));
    },
    seekTo(seconds) {
      if (finished || !Number.isFinite(seconds)) return;
      seekTarget = Math.max(0, seconds);
      seekUntil = Date.now() + SEEK_TRIES_MS;
      if (Date.now() - lastProgressAt > STUCK_SEEK_MS) {
        revivals = Math.min(revivals, 1);
        revive(seekTarget);
      } else guarded(() => sound.seekTo(seekTarget));
    },
  };
  const playback: Playback = {
    handle,
    // An owner that has stopped its sound, or seen it end, may be playing something else by now.
    notifyInterrupted: () => guarded(() => !finished && listener({ interrupted: true })),
    muteNow() {
      muted = true;
      guarded(() => sound.pause());
    },
  };
  const watchdog = setInterval(watch, WATCH_MS);
  begin();
  return playback;

  function begin() {
    const mine = sound;
    currentSound = mine;
    state = 'starting';
    guarded(() => {
      stopListening = mine.onStatus((status) => {
        if (!finished && sound === mine) follow(status);
      });
    });
    if (rate !== 1) guarded(() => mine.setRate(rate));
    if (seekTarget > 0) guarded(() => mine.seekTo(seekTarget));
    if (!muted) guarded(() => mine.play());
  }

  function follow(status: SoundStatus) {
    const { currentTime } = status;
    if (Number.isFinite(currentTime) && Math.abs(currentTime - lastPosition) > 0.01) {
      lastPosition = currentTime;
      lastProgressAt = Date.now();
      progressed = true;
    }
    if (status.playing) state = 'sounding';
    else if (state === 'sounding' && rests(status) && !muted) state = 'held';
    if (seekTarget > 0) {
      if ((currentTime || 0) >= seekTarget - SEEK_REACHED || Date.now() > seekUntil) seekTarget = 0;
      else guarded(() => sound.seekTo(seekTarget));
    }
    if (status.didJustFinish && loop?.()) {
      guarded(() => sound.seekTo(0));
      if (!muted) guarded(() => sound.play());
      state = 'starting';
      lastPosition = -1;
      lastProgressAt = Date.now();
      guarded(() => listener({ ...status, didJustFinish: false, didLoop: true }));
      return;
    }
    if (status.didJustFinish) {
      finished = true;
      clearInterval(watchdog);
      letGo();
      if (running.get() === playback) running.set(null);
    }
    guarded(() => listener(state === 'held' ? { ...status, held: true } : status));
  }

  function watch() {
    const now = Date.now();
    // While the app was away the phone rested its timers and the player alike: that was no stall.
    // Nor is it one while a call or another app has the sound.
    if (now - watchedAt > 2 * WATCH_MS || state === 'held') lastProgressAt = now;
    watchedAt = now;
    const idle = now - lastProgressAt;
    if (revivals >= MAX_REVIVALS && idle > REST_MS) revivals = 1;
    if (idle > (progressed ? STALL_MS : SLOW_START_MS)) revive();
  }

  function revive(position = lastPosition > 0 ? lastPosition : seekTarget) {
    if (finished || revivals >= MAX_REVIVALS) return;
    revivals += 1;
    letGo();
    if (revivals >= 2) {
      modeApplied = false;
      lastModeAt = Date.now();
      void applyMode();
    }
    const next = make(uri);
    if (!next) return;
    sound = next;
    seekTarget = Math.max(0, position);
    seekUntil = Date.now() + SEEK_TRIES_MS;
    lastPosition = -1;
    lastProgressAt = Date.now();
    progressed = false;
    begin();
  }

  function letGo() {
    guarded(stopListening);
    if (currentSound === sound) currentSound = null;
    release(sound);
  }
}

/** Neither at its end nor waiting for more of the file. */
function rests({ playing, isLoaded, isBuffering, didJustFinish }: SoundStatus): boolean {
  return !playing && isLoaded && !isBuffering && !didJustFinish;
}

function interruptActive(): void {
  const stopped = running.get();
  running.set(null);
  if (stopped) interrupt(stopped);
}

/** The owner hears of it at once; the player is let go right after the present piece of work. */
function interrupt(stopped: Playback): void {
  stopped.notifyInterrupted();
  queueMicrotask(() => void stopped.handle.stop());
}

async function bringModeIntoForce(): Promise<void> {
  if (modeApplied && isWithin(MODE_LASTS_MS, lastModeAt)) return;
  lastModeAt = Date.now();
  const applied = applyMode();
  if (!modeApplied) await applied;
}

async function applyMode(): Promise<void> {
  try {
    await setAudioMode({ allowsRecording: false });
    recordingMode = false;
    modeApplied = true;
  } catch {
    // The next start tries again.
  }
}

function make(uri: string): Sound | null {
  try {
    const sound = createSound(uri, STATUS_MS);
    live.add(sound);
    return sound;
  } catch {
    return null;
  }
}

function release(sound: Sound): void {
  live.delete(sound);
  guarded(() => sound.release());
}

function takePrepared(uri: string): Sound | undefined {
  const sound = prepared.get(uri);
  prepared.delete(uri);
  return sound;
}

function isPrepared(sound: Sound): boolean {
  return [...prepared.values()].includes(sound);
}

function inert(): PlaybackHandle {
  return { inert: true, stop: async () => undefined, setRate: () => undefined, seekTo: () => undefined };
}

/** A player's failure changes nothing but its sound. */
function guarded(work: () => void): void {
  try {
    work();
  } catch (error) {
    console.warn('the player failed', error);
  }
}
