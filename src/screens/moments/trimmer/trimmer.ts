/*
 * Holds the clips, the playhead and the undo steps of one video, and steers an attached player to
 * match. Changes to the clips go through `show`, which keeps the choice in range and notes the
 * last audible volume. A drag runs `remember`, `grab`, `drag`, `drop`, `release`: until `drop` the
 * moved end exists only in `dragged`. While `held` is true, the player's time reports do not move
 * the playhead.
 */
import { MIN_PIECE, speedOf, volOf, wholeClip, type ClipSegment } from '#/lib/moments/segments';
import { guarded } from '#/lib/guarded';
import { createStore } from '#/lib/store';
import type { VideoPlayer } from '#/platform/video';

export interface Clip {
  /** Keeps its view in place across changes. */
  id: string;
  /** Seconds of the source. */
  a: number;
  b: number;
  /**
   * May go above 1, though the player's own volume is capped there.
   */
  vol: number;
  speed: number;
}

export interface Cut {
  clips: readonly Clip[];
  /** The chosen clip. */
  index: number;
}

export type End = 'a' | 'b';

const UNDO_STEPS = 30;
const SEEK_EVERY_MS = 60;
const COARSE_S = 0.3;
/** By then the player has stopped reporting the seeks of a finger that has let go. */
const LET_GO_MS = 250;
export const SILENT = 0.001;

/**
 * Shared by all trimmers, so no two clips get the same id.
 */
let made = 0;
const newId = () => `c${made++}`;

export type Trimmer = ReturnType<typeof createTrimmer>;

/** Cuts one video into clips, and moves its player along. */
export function createTrimmer(duration: number, initial?: readonly ClipSegment[] | null) {
  // A duration of 0 or NaN counts as 1 second, and 0.3 is raised to 0.5.
  const length = Math.max(0.5, duration || 1);
  const whole = () => toClips(wholeClip(length));
  const given = toClips((initial ?? []).filter(({ off }) => !off));
  const state = createStore<Cut>({ clips: given.length > 0 ? given : whole(), index: 0 });
  /** Of the playhead, in seconds. */
  const position = createStore(0);
  /** The chosen clip while one of its ends is held. */
  const dragged = createStore<Clip | null>(null);
  const playing = createStore(true);
  // The arrays are kept without copying, which holds because each change builds new arrays and
  // clips. The choice is not saved with them.
  let earlier: (readonly Clip[])[] = [];
  let player: VideoPlayer | null = null;
  let held = false;
  let letGo: ReturnType<typeof setTimeout> | undefined;
  let soughtAt = -Infinity;
  let audible = 1;

  // There is always a clip: an empty start becomes the whole video, and `remove` keeps the last
  // one.
  const chosen = () => state.get().clips[state.get().index] ?? state.get().clips[0]!;

  function show(clips: readonly Clip[], index = state.get().index): void {
    state.set({ clips, index: Math.max(0, Math.min(index, clips.length - 1)) });
    hear();
  }
  function hear(): void {
    if (chosen().vol > SILENT) audible = chosen().vol;
  }
  function remember(): void {
    // Has to run before the change it is meant to take back. Beyond 30 steps the oldest falls out.
    earlier = [...earlier, state.get().clips].slice(-UNDO_STEPS);
  }
  function change(what: Partial<Clip>): void {
    const { id } = chosen();
    show(state.get().clips.map((clip) => (clip.id === id ? { ...clip, ...what } : clip)));
  }
  hear();

  function seek(time: number, force = false): void {
    const target = Math.max(0, Math.min(length - 0.02, time));
    position.set(target);
    const now = Date.now();
    // The playhead has already moved; only the player's seeks are spaced out. `release` makes up
    // for the last one skipped.
    if (!player || (!force && now - soughtAt < SEEK_EVERY_MS)) return;
    soughtAt = now;
    withPlayer((it) => (it.currentTime = target));
  }
  function withPlayer(work: (player: VideoPlayer) => void): void {
    if (player) guarded(() => work(player!));
  }
  function isPlaying(): boolean {
    let answer = false;
    withPlayer((it) => (answer = it.playing));
    return answer;
  }

  /** A finger is on the strip or on an end of a clip. */
  function grab(): void {
    if (!player) return;
    // A new touch within the delay must stop the old timer, or it would clear `held` under the
    // finger.
    clearTimeout(letGo);
    held = true;
    withPlayer((it) => {
      it.pause();
      it.seekTolerance = COARSE_S;
    });
  }
  function release(): void {
    if (!player) return;
    // Exact seeking comes back first, so that this last seek lands on the playhead and not merely
    // near it.
    withPlayer((it) => {
      it.seekTolerance = 0;
      it.currentTime = position.get();
    });
    clearTimeout(letGo);
    letGo = setTimeout(() => (held = false), LET_GO_MS);
  }

  // Saves no undo step, since a slider calls it many times in one drag; the caller uses `remember`
  // first.
  function setVolume(vol: number): void {
    change({ vol });
    withPlayer((it) => (it.volume = Math.min(1, vol)));
  }
  function setSpeed(speed: number): void {
    change({ speed });
    withPlayer((it) => (it.playbackRate = speed));
  }

  return {
    length,
    state,
    position,
    dragged,
    playing,
    isHeld: () => held,
    grab,
    release,
    seek,
    remember,
    setVolume,
    setSpeed,

    /** Follows a player until the returned function is called. */
    attach(next: VideoPlayer): () => void {
      player = next;
      const stops: (() => void)[] = [];
      guarded(() => {
        stops.push(next.on('playingChange', (event) => playing.set(event.isPlaying)));
        stops.push(
          next.on('timeUpdate', ({ currentTime }) => {
            if (!held && next.playing) position.set(Math.max(0, Math.min(length, currentTime)));
          }),
        );
      });
      return () => {
        stops.forEach(guarded);
        clearTimeout(letGo);
        held = false;
        player = null;
      };
    },
    togglePlay(): void {
      withPlayer((it) => (it.playing ? it.pause() : it.play()));
    },
    pause(): void {
      withPlayer((it) => it.pause());
    },
    /** Chooses the clip at the playhead; between clips the choice stays. */
    pick(): void {
      const { clips } = state.get();
      const time = position.get();
      // Both ends count, and the earlier clip wins where two meet: with 0 to 4 and 4 to 10, second
      // 4 chooses the first.
      const index = clips.findIndex(({ a, b }) => a <= time && time <= b);
      if (index >= 0) show(clips, index);
    },

    /** Moves an end of the chosen clip, up to its neighbour. It counts once `drop` is called. */
    drag(end: End, to: number): void {
      const { clips, index } = state.get();
      const clip = chosen();
      const lowest = clips[index - 1]?.b ?? 0;
      const highest = clips[index + 1]?.a ?? length;
      if (end === 'a') {
        // Measured from the stored clip, not the last drag, so the finger can go back freely. The
        // neighbour's limit is applied last and wins.
        const a = Math.max(lowest, Math.min(clip.b - MIN_PIECE, to));
        dragged.set({ ...clip, a });
        seek(a);
      } else {
        const b = Math.min(highest, Math.max(clip.a + MIN_PIECE, to));
        dragged.set({ ...clip, b });
        // Shows the last picture that the clip keeps.
        seek(Math.max(clip.a, b - 0.05));
      }
    },
    drop(): void {
      const clip = dragged.get();
      if (clip) change({ a: clip.a, b: clip.b });
      dragged.set(null);
    },

    split(): void {
      let time = position.get();
      // While playing, the player's own time is newer than its last report.
      if (isPlaying()) withPlayer((it) => (time = it.currentTime));
      const { clips } = state.get();
      const at = clips.findIndex(({ a, b }) => a + MIN_PIECE < time && time < b - MIN_PIECE);
      const clip = clips[at];
      if (!clip) return;
      remember();
      // Both halves keep the volume and speed but get new ids; the second one becomes the chosen
      // clip.
      const halves = [
        { ...clip, id: newId(), b: time },
        { ...clip, id: newId(), a: time },
      ];
      show([...clips.slice(0, at), ...halves, ...clips.slice(at + 1)], at + 1);
    },
    remove(): void {
      const { clips } = state.get();
      if (clips.length < 2) return;
      remember();
      const { id } = chosen();
      // The index stays, so the next clip is chosen, or the new last one after the end was
      // removed.
      show(clips.filter((clip) => clip.id !== id));
      seek(chosen().a, true);
    },
    undo(): void {
      const before = earlier.at(-1);
      if (!before) return;
      earlier = earlier.slice(0, -1);
      show(before);
    },
    reset(): void {
      remember();
      show(whole(), 0);
      seek(0, true);
    },
    toggleMute(): void {
      remember();
      setVolume(chosen().vol > SILENT ? 0 : audible);
    },
    resetSpeed(): void {
      remember();
      setSpeed(1);
    },
    result: (): ClipSegment[] =>
      state.get().clips.map(({ a, b, vol, speed }) => ({ a, b, off: false, vol, speed })),
  };
}

/** 7.5 is "0:07.5". */
export function tenths(seconds: number): string {
  // Rounds before splitting off the minutes, so that 59.96 becomes 600 tenths and "1:00.0", not
  // "0:60.0".
  const all = Math.round(Math.max(0, seconds) * 10);
  const rest = ((all % 600) / 10).toFixed(1).padStart(4, '0');
  return `${Math.floor(all / 600)}:${rest}`;
}

/**
 * `volOf` and `speedOf` supply the factors, so a clip has both even where the segment names none.
 */
function toClips(list: readonly ClipSegment[]): Clip[] {
  return list.map((segment) => ({
    id: newId(),
    a: segment.a,
    b: segment.b,
    vol: volOf(segment),
    speed: speedOf(segment),
  }));
}
