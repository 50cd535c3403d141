import { useSyncExternalStore } from 'react';
import { createStore } from '#/lib/store';

/** Where a voice stands. It changes many times a second, so only what moves with it listens. */
export interface VoiceTime {
  /** Played part, 0 to 1. */
  progress: number;
  /** Seconds left. */
  remaining: number;
  /** Seconds played. */
  cur: number;
}

export interface TimeStore {
  get: () => VoiceTime;
  set: (change: Partial<VoiceTime>) => void;
  subscribe: (listener: () => void) => () => void;
}

/** The wave moves at most so often over a whole voice. */
const STEPS = 240;

export function makeTime(remaining: number): TimeStore {
  const time = createStore<VoiceTime>({ progress: 0, remaining, cur: 0 });
  return {
    get: time.get,
    subscribe: time.subscribe,
    set(change) {
      const before = time.get();
      const next = { ...before, ...change };
      next.progress = Math.round(Math.min(1, Math.max(0, next.progress)) * STEPS) / STEPS;
      next.cur = Math.round(next.cur * 10) / 10;
      const same =
        next.progress === before.progress && next.remaining === before.remaining && next.cur === before.cur;
      if (!same) time.set(next);
    },
  };
}

export function useTime(store: TimeStore): VoiceTime {
  return useSyncExternalStore(store.subscribe, store.get, store.get);
}
