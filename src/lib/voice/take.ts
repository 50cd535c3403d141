import {
  createRecorder,
  dropTake,
  type Recorder,
  type RecordingOptions,
  type Take,
} from '#/platform/recorder';
import { errorText } from '../errorText';
import { isWithin } from '../isWithin';
import { createStore, type Store } from '../store';
import { holdPage } from '../unsavedWork';
import {
  inRecordingMode,
  isSounding,
  micAlreadyGranted,
  onSilence,
  requestMicPermission,
  setRecordingMode,
} from './audio';
import { createClip, SILENT, type Clip } from './clip';
import { shapeFromLevels, VOICE_REC_OPTS } from './levelMeter';
import { holdMic } from './micLock';

/** What is different from place to place. */
export interface TakeRules {
  /** Seconds. There the recording ends by itself and becomes a take. */
  longest?: number;
  /** Seconds. Anything shorter is thrown away. */
  shortest?: number;
  /** The whole seconds that a take of so many counts as: rounded, unless a place cuts them off. */
  count?: (seconds: number) => number;
  options?: RecordingOptions;
  texts?: Partial<TakeTexts>;
  /** When it can't start, `notStarted` is said even if the phone has words of its own. */
  hidesReasons?: boolean;
}

interface TakeTexts {
  refused: string;
  notStarted: string;
  tooShort: string;
  notSaved: string;
  failed: string;
}

export interface TakeState {
  /** In "stopping" all has been said and its length stands; only the file is still on its way. */
  phase: 'empty' | 'starting' | 'recording' | 'stopping' | 'take';
  /** Whole seconds that were recorded so far, or the length of the take. */
  seconds: number;
  /** Only in phase "take". */
  take: Take | null;
  /** The bars of what was recorded, from phase "stopping" on. */
  shape: number[] | null;
  /** What went wrong last; "" for nothing. */
  message: string;
}

/** A recording on its way out of the engine. Its file may come a moment later, or fail to. */
export interface Outgoing {
  seconds: number;
  shape: number[] | null;
  /** Belongs to the receiver now, who calls `dropTake` when nobody needs it any more. */
  file: Promise<Take>;
}

/**
 * One recording at a time, from the first tap until it is sent, dropped or made anew. In a screen:
 *
 *     const engine = useTake({ longest: 60, texts: { tooShort: 'Hold the mic a little longer' } });
 *     const { phase, seconds, message } = useStore(engine.state);
 *     <RecordingPill engine={engine} />
 *
 * - Recording and listening first: `start`, `stop`, then phase "take" with `togglePreview`, `send` or `discard`.
 * - Sending out of a running recording: `handOver`. The engine is empty at once, and the next `start` may follow
 *   while the first file is still being written and uploaded.
 * - Without a review, phase "take" is only reached at `longest`: whoever sees it there calls `handOver`.
 */
export interface TakeEngine {
  readonly state: Store<TakeState>;
  /** The take, for listening. */
  readonly preview: Clip;
  /** For its level. Each recording has its own. */
  readonly recorder: Recorder;
  /** Drops the take there is. */
  start(): Promise<void>;
  stop(): Promise<void>;
  /** One reading of the loudness, 0 to 1. */
  addLevel(level: number): void;
  /** Plays the take or stops it. Deaf for a moment after `stop`, whose button it may share. */
  togglePreview(): void;
  /** Drops the take, or the recording that runs. */
  discard(): void;
  /** Sends the take there is, and keeps it. Its file lasts until then, also when the page goes. */
  send<T>(upload: (take: Take) => Promise<T>): Promise<T>;
  /** Gives away what runs or lies here; null (and a message) when it is too short. */
  handOver(): Outgoing | null;
  /** Takes back what could not be sent. False when there is something newer. */
  putBack(outgoing: Outgoing): Promise<boolean>;
  /** While on, the recorder is prepared whenever nothing is recorded or played: `start` then records at once. */
  keepReady(on: boolean): void;
  say(message: string): void;
  /** Ends everything and gives the microphone back. */
  release(): void;
}

const TEXTS: TakeTexts = {
  refused: 'Microphone access is off',
  notStarted: 'Could not start recording',
  tooShort: 'Hold the record button a little longer',
  notSaved: "That recording didn't save — try again",
  failed: 'Recording failed',
};
const TICK_MS = 250;
/** The button that stops is often the one that plays right afterwards. */
const DOUBLE_TAP_MS = 300;
/** A playback that gives way to the next one leaves no time to get ready between them. */
const QUIET_MS = 250;
const NOTHING = { phase: 'empty', seconds: 0, take: null, shape: null } as const;

/** Words of our own, which nothing the phone says replaces. */
class Refusal extends Error {}

export function createTake({
  longest = Infinity,
  shortest = 1,
  count = Math.round,
  options = VOICE_REC_OPTS,
  texts: given,
  hidesReasons = false,
}: TakeRules = {}): TakeEngine {
  const texts = { ...TEXTS, ...given };
  const state = createStore<TakeState>({ ...NOTHING, message: '' });
  const preview = createClip();
  let recorder = createRecorder(options);
  // What was begun for an earlier run ends without a trace.
  let run = 0;
  let stoppedAt = 0;
  let levels: number[] = [];
  let ticking: ReturnType<typeof setInterval> | undefined;
  let letGoOfMic = () => {};
  let allowUpdates: (() => void) | null = null;
  let leaving: Take | null = null;
  /** The file of the recording that was stopped last. */
  let file: Promise<Take> = Promise.reject(new Error('Nothing was recorded'));
  file.catch(ignore);
  /** The phone's recorder does one thing at a time: over when it has saved the last file, or got ready. */
  let settled: Promise<unknown> = Promise.resolve();
  let ready = false;
  let gettingReady: ReturnType<typeof setTimeout> | undefined;
  let stopListening = () => {};

  const change = (changes: Partial<TakeState>) => state.set((now) => ({ ...now, ...changes }));
  const isIdle = () => !isRecording(state.get());

  async function start() {
    if (!isIdle()) return;
    const mine = ++run;
    const stale = () => mine !== run;
    levels = [];
    allowUpdates ??= holdPage();
    forget({ phase: 'starting', message: '' });
    letGoOfMic = holdMic(() => void stop());
    try {
      await preview.stop();
      await settled;
      if (stale() || !(await open(stale))) return;
      ticking = setInterval(tick, TICK_MS);
      change({ phase: 'recording' });
    } catch (error) {
      if (stale()) return;
      abandon();
      const ownWords = hidesReasons && !(error instanceof Refusal);
      change({ message: ownWords ? texts.notStarted : errorText(error, texts.notStarted) });
    }
  }

  /** Answers whether this run is being recorded now. */
  async function open(stale: () => boolean): Promise<boolean> {
    if (inRecordingMode() && recorder.status().canRecord) {
      const opened = await recorder.record().then(
        () => true,
        () => false,
      );
      if (opened || stale()) return !stale();
    }
    const allowed = await requestMicPermission();
    if (stale()) return false;
    if (!allowed) throw new Refusal(texts.refused);
    await setRecordingMode(true);
    if (stale()) return false;
    await recorder.prepare();
    if (stale()) return false;
    await recorder.record();
    return !stale();
  }

  function tick() {
    const { seconds: elapsed, hasEnded } = recorder.status();
    const seconds = Math.floor(elapsed);
    change({ seconds: Math.min(seconds, longest) });
    if (seconds >= longest || hasEnded) void stop();
  }

  async function stop() {
    if (state.get().phase === 'starting') return abandon();
    if (state.get().phase !== 'recording' || !end()) return;
    const mine = run;
    try {
      const take = await file;
      if (mine !== run) return;
      preview.load({ uri: take.uri, seconds: state.get().seconds });
      change({ phase: 'take', take });
    } catch (error) {
      if (mine !== run) return;
      abandon();
      change({ message: errorText(error, texts.failed) });
    }
  }

  /** The recording is over, and its file is on the way. False when it was too short to keep. */
  function end(): boolean {
    const elapsed = recorder.status().seconds;
    if (elapsed < shortest) {
      abandon();
      change({ message: texts.tooShort });
      return false;
    }
    run += 1;
    stoppedAt = Date.now();
    clearInterval(ticking);
    change({ phase: 'stopping', seconds: Math.min(longest, count(elapsed)), shape: shapeFromLevels(levels) });
    file = save(recorder, letGoOfMic);
    file.catch(ignore);
    settled = file.catch(ignore);
    recorder = createRecorder(options);
    letGoOfMic = () => {};
    return true;
  }

  async function save(ending: Recorder, letGo: () => void): Promise<Take> {
    try {
      const take = await ending.stop();
      if (!take) throw new Error(texts.notSaved);
      return take;
    } finally {
      // The next recording may be waiting for this one already.
      if (state.get().phase !== 'starting') await leaveRecordingMode();
      letGo();
      ending.release();
    }
  }

  /** Back to the start, whatever the recorder is at. */
  function abandon() {
    run += 1;
    clearInterval(ticking);
    if (state.get().phase === 'stopping') void file.then(dropTake, ignore);
    recorder.release();
    void leaveRecordingMode();
    letGoOfMic();
    clear();
  }

  async function leaveRecordingMode() {
    if (ready) getReady();
    else await setRecordingMode(false);
  }

  function forget(changes: Partial<TakeState> = {}) {
    const { take } = state.get();
    change({ ...NOTHING, ...changes });
    if (take && take !== leaving) dropTake(take);
  }

  function clear() {
    forget();
    preview.load(SILENT);
    allowUpdates?.();
    allowUpdates = null;
  }

  function handOver(): Outgoing | null {
    const { phase } = state.get();
    if (phase === 'empty') return null;
    if (phase === 'starting') {
      abandon();
      if (shortest > 0) change({ message: texts.tooShort });
      return null;
    }
    if (phase === 'recording' && !end()) return null;
    run += 1;
    void preview.stop();
    const { seconds, shape, take } = state.get();
    const outgoing = { seconds, shape, file: take ? Promise.resolve(take) : file };
    change({ ...NOTHING, message: '' });
    clear();
    return outgoing;
  }

  async function putBack({ seconds, shape, file: returning }: Outgoing): Promise<boolean> {
    const take = await returning;
    if (state.get().phase !== 'empty') return false;
    allowUpdates ??= holdPage();
    preview.load({ uri: take.uri, seconds });
    change({ phase: 'take', take, seconds, shape });
    return true;
  }

  function keepReady(on: boolean) {
    if (on === ready) return;
    ready = on;
    stopListening();
    clearTimeout(gettingReady);
    stopListening = on ? onSilence(getReady) : () => {};
    if (on) getReady();
    else if (isIdle()) {
      recorder.release();
      if (inRecordingMode()) void setRecordingMode(false);
    }
  }

  function getReady() {
    clearTimeout(gettingReady);
    gettingReady = setTimeout(() => {
      settled = settled.then(prepareAhead).catch(ignore);
    }, QUIET_MS);
  }

  async function prepareAhead() {
    const wanted = () => ready && isIdle() && !isSounding();
    if (!wanted() || !(await micAlreadyGranted()) || !wanted()) return;
    await setRecordingMode(true);
    if (wanted()) await recorder.prepare();
  }

  return {
    state,
    preview,
    get recorder() {
      return recorder;
    },
    start,
    stop,
    addLevel: (level) => void levels.push(level),
    togglePreview() {
      if (state.get().take && !isWithin(DOUBLE_TAP_MS, stoppedAt)) preview.toggle();
    },
    discard() {
      void preview.stop();
      if (isIdle()) clear();
      else abandon();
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
    handOver,
    putBack,
    keepReady,
    say: (message) => change({ message }),
    release() {
      keepReady(false);
      void preview.stop();
      abandon();
    },
  };
}

/** From the first tap until there is a take or none. */
export function isRecording({ phase }: TakeState): boolean {
  return phase !== 'empty' && phase !== 'take';
}

function ignore(): void {}
