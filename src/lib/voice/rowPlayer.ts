import { useEffect, useRef, useSyncExternalStore } from 'react';
import { useOwned } from '#/platform/useOwned';
import { soundTurn } from './audio';
import { createClip, type ClipSound, type ClipState } from './clip';

/** Null when there is nothing to play. May take its time, as to decrypt a file. */
export type FindSound = () => ClipSound | null | Promise<ClipSound | null>;

/**
 * One player for many rows, such as the voices of a conversation. The screen holds it and never draws for it; each
 * row follows its own part:
 *
 *     const player = useRowPlayer(messages);                  // the screen
 *     const { playing, played } = useRowState(player, id);    // a row
 *     player.toggle(id, () => soundOf(message));
 */
export interface RowPlayer {
  /** Plays the row from its beginning, or from where it is held; stops it when it plays. */
  toggle(row: string, find: FindSound): void;
  /** To a part of its length; a row at rest starts there. */
  seek(row: string, find: FindSound, fraction: number): void;
  stop(): Promise<void>;
  /** Silences a row that is there no more: nobody could stop it. */
  keepTo(isThere: (row: string) => boolean): void;
  release(): void;
  stateOf(row: string): ClipState;
  subscribe(listener: () => void): () => void;
}

const AT_REST: ClipState = { playing: false, position: 0, played: 0, left: 0 };

export function createRowPlayer(): RowPlayer {
  const clip = createClip();
  let current: string | null = null;
  /** Counts the taps: a sound that is found after the next one stays silent. */
  let taps = 0;
  const stateOf = (row: string) =>
    row === current && isUnderWay(clip.state.get()) ? clip.state.get() : AT_REST;

  async function play(row: string, find: FindSound, fraction: number) {
    const mine = ++taps;
    const turn = soundTurn();
    const sound = await find();
    // Meanwhile another page may lie over the row, or the user may record or be in a call.
    if (!sound || mine !== taps || turn !== soundTurn()) return;
    if (fraction > 0 && !(sound.seconds > 0)) return;
    current = row;
    clip.load(sound);
    void clip.start(fraction * sound.seconds);
  }

  function goOn() {
    taps += 1;
    void clip.start();
  }

  function stop() {
    taps += 1;
    return clip.stop();
  }

  return {
    toggle(row, find) {
      const { playing, held } = stateOf(row);
      if (playing) void stop();
      else if (held) goOn();
      else void play(row, find, 0);
    },
    seek(row, find, fraction) {
      if (isUnderWay(stateOf(row))) clip.seek(fraction);
      else void play(row, find, Math.min(1, Math.max(0, fraction)));
    },
    stop,
    keepTo(isThere) {
      if (current !== null && !isThere(current) && isUnderWay(clip.state.get())) void stop();
    },
    release: () => void stop(),
    stateOf,
    subscribe: clip.state.subscribe,
  };
}

function isUnderWay({ playing, held }: ClipState): boolean {
  return playing || held === true;
}

interface Row {
  _key: string;
  created_at: number;
}

/** `rows` are all that there are, oldest first: one that is taken back while it plays falls silent. */
export function useRowPlayer(rows: readonly Row[]): RowPlayer {
  const player = useOwned(createRowPlayer);
  const last = useRef(rows);
  useEffect(() => {
    const before = last.current;
    last.current = rows;
    if (!beginsAnew(before, rows)) player.keepTo((row) => has(rows, row) || !has(before, row));
  }, [player, rows]);
  return player;
}

const has = (rows: readonly Row[], row: string) => rows.some(({ _key }) => _key === row);

/** After a long absence the newest messages come alone at first: those before them are still there. */
function beginsAnew(before: readonly Row[], [first]: readonly Row[]): boolean {
  return first !== undefined && !has(before, first._key) && first.created_at > (before[0]?.created_at ?? 0);
}

/** Draws again only while the row itself plays. */
export function useRowState(player: RowPlayer, row: string): ClipState {
  return useSyncExternalStore(player.subscribe, () => player.stateOf(row));
}
