import { playUri, requestMicPermission, setRecordingMode, type PlaybackHandle } from '#/lib/voice/audio';
import { errorText } from '#/lib/errorText';
import { shapeFromLevels, VOICE_REC_OPTS } from '#/lib/voice/levelMeter';
import { holdMic } from '#/lib/voice/micLock';
import { createStore, type Store } from '#/lib/store';
import { holdUpdates } from '#/lib/unsavedWork';
import { createRecorder, dropTake, type Recorder, type Take } from '#/platform/recorder';

/** Seconds. */
const LONGEST = 1800;
const SHORTEST = 1;
const TICK_MS = 250;
/** A preview that stands this near its end starts over. */
const NEARLY_OVER = 0.98;
/** A player that was sent elsewhere reports its old place a few times more. */
const SEEK_MS = 1000;
const SEEK_REACHED = 0.35;
/** The button that stops is the one that plays right afterwards. */
const DOUBLE_TAP_MS = 300;

export interface TakeState {
  phase: 'empty' | 'starting' | 'recording' | 'stopping' | 'take';
  /** Whole seconds that were recorded so far, or the length of the take. */
  seconds: number;
  /** Only in phase "take". */
  take: Take | null;
  /** The bars of the take. */
  shape: number[] | null;
  playing: boolean;
  /** What went wrong last; "" for nothing. */
  message: string;
}

/** One recording at a time, from the first tap until it is shared, dropped or made anew. */
export interface TakeEngine {
  readonly state: Store<TakeState>;
  /** Played part of the take, 0 to 1. Kept apart, since it changes many times a second. */
  readonly progress: Store<number>;
  readonly recorder: Recorder;
  /** Drops the take there is. */
  start(): Promise<void>;
  stop(): Promise<void>;
  /** One reading of the loudness, 0 to 1. */
  addLevel(level: number): void;
  togglePreview(): void;
  seekPreview(fraction: number): void;
  stopPreview(): Promise<void>;
  discard(): void;
  /** Sends the take there is. Its file lasts until then, also when the page goes. */
  send<T>(upload: (take: Take) => Promise<T>): Promise<T>;
  say(message: string): void;
  /** Ends everything and gives the microphone back. */
  release(): void;
}

const NOTHING = { phase: 'empty', seconds: 0, take: null, shape: null } as const;

export function createTakeEngine(recorder = createRecorder(VOICE_REC_OPTS)): TakeEngine {
  const state = createStore<TakeState>({ ...NOTHING, playing: false, message: '' });
  const progress = createStore(0);
  // What was begun for an earlier run ends without a trace.
  let run = 0;
  let stoppedAt = 0;
  let levels: number[] = [];
  let ticking: ReturnType<typeof setInterval> | undefined;
  let letGoOfMic = () => {};
  let allowUpdates: (() => void) | null = null;
  let previewRun = 0;
  let preview: PlaybackHandle | null = null;
  let leaving: Take | null = null;
  let sought = { second: 0, until: 0 };

  const change = (changes: Partial<TakeState>) => state.set((now) => ({ ...now, ...changes }));

  async function start() {
    const { phase } = state.get();
    if (phase !== 'empty' && phase !== 'take') return;
    const mine = ++run;
    const stale = () => mine !== run;
    levels = [];
    allowUpdates ??= holdUpdates();
    forget({ phase: 'starting', message: '' });
    letGoOfMic = holdMic();
    try {
      await stopPreview();
      if (stale()) return;
      const allowed = await requestMicPermission();
      if (stale()) return;
      if (!allowed) throw new Error('Microphone access is off');
      await setRecordingMode(true);
      if (stale()) return;
      await recorder.prepare();
      if (stale()) return;
      await recorder.record();
      if (stale()) return;
      ticking = setInterval(tick, TICK_MS);
      change({ phase: 'recording' });
    } catch (error) {
      if (stale()) return;
      abandon();
      change({ message: errorText(error, 'Could not start recording') });
    }
  }

  function tick() {
    const seconds = Math.floor(recorder.status().seconds);
    change({ seconds: Math.min(seconds, LONGEST) });
    if (seconds >= LONGEST) void stop();
  }

  async function stop() {
    const { phase } = state.get();
    if (phase === 'starting') return abandon();
    if (phase !== 'recording') return;
    const mine = ++run;
    const elapsed = recorder.status().seconds;
    stoppedAt = Date.now();
    clearInterval(ticking);
    change({ phase: 'stopping' });
    let take: Take | null = null;
    try {
      take = await recorder.stop();
      if (mine !== run) return;
      await setRecordingMode(false);
      if (mine !== run) return;
      letGoOfMic();
      if (!take) throw new Error("That recording didn't save — try again");
      if (elapsed < SHORTEST) throw new Error('Too short — record a little longer');
      change({
        phase: 'take',
        take,
        seconds: Math.min(LONGEST, Math.round(elapsed)),
        shape: shapeFromLevels(levels),
      });
    } catch (error) {
      if (mine !== run) return;
      abandon();
      change({ message: errorText(error, 'Recording failed') });
    } finally {
      if (take && state.get().take !== take) dropTake(take);
    }
  }

  /** Back to the start, whatever the recorder is at. */
  function abandon() {
    run += 1;
    clearInterval(ticking);
    recorder.release();
    void setRecordingMode(false);
    letGoOfMic();
    clear();
  }

  function forget(changes: Partial<TakeState> = {}) {
    const { take } = state.get();
    change({ ...NOTHING, ...changes });
    if (take && take !== leaving) dropTake(take);
  }

  function clear() {
    forget();
    allowUpdates?.();
    allowUpdates = null;
  }

  async function startPreview(second: number) {
    const { take, seconds } = state.get();
    if (!take) return;
    const mine = ++previewRun;
    change({ playing: true });
    awaitPlace(second);
    const handle = await playUri(
      take.uri,
      ({ didJustFinish, interrupted, currentTime, duration }) => {
        if (mine !== previewRun) return;
        if (didJustFinish || interrupted) return endPreview();
        if (typeof currentTime !== 'number' || !arrived(currentTime)) return;
        progress.set(Math.min(1, currentTime / (duration || seconds || 1)));
      },
      { startAt: second },
    );
    if (mine !== previewRun) void handle.stop();
    else if (handle.inert) endPreview();
    else preview = handle;
  }

  function awaitPlace(second: number) {
    sought = { second, until: Date.now() + SEEK_MS };
  }

  function arrived(second: number): boolean {
    if (Date.now() < sought.until && Math.abs(second - sought.second) > SEEK_REACHED) return false;
    sought.until = 0;
    return true;
  }

  function endPreview() {
    previewRun += 1;
    preview = null;
    change({ playing: false });
    progress.set(0);
  }

  async function stopPreview() {
    const stopped = preview;
    endPreview();
    await stopped?.stop();
  }

  function togglePreview() {
    if (Date.now() - stoppedAt < DOUBLE_TAP_MS) return;
    if (state.get().playing) return void stopPreview();
    const reached = progress.get();
    void startPreview(reached >= NEARLY_OVER ? 0 : secondAt(reached));
  }

  function seekPreview(fraction: number) {
    if (!state.get().take) return;
    const second = secondAt(fraction);
    progress.set(fraction);
    if (!state.get().playing || !preview) return void startPreview(second);
    awaitPlace(second);
    preview.seekTo(second);
  }

  const secondAt = (fraction: number) => fraction * (state.get().seconds || 1);

  return {
    state,
    progress,
    recorder,
    start,
    stop,
    addLevel: (level) => void levels.push(level),
    togglePreview,
    seekPreview,
    stopPreview,
    discard() {
      if (state.get().phase !== 'take') return;
      void stopPreview();
      clear();
    },
    async send(upload) {
      const { take } = state.get();
      if (!take) throw new Error('There is no take to send');
      leaving = take;
      try {
        return await upload(take);
      } finally {
        leaving = null;
        if (state.get().take !== take) dropTake(take);
      }
    },
    say: (message) => change({ message }),
    release() {
      void stopPreview();
      abandon();
    },
  };
}

/** From the first tap until there is a take or none. */
export function isRecording({ phase }: TakeState): boolean {
  return phase !== 'empty' && phase !== 'take';
}
