import { useSyncExternalStore } from 'react';

/** A value shared by several screens. Listeners are guarded: one that fails never stops the others. */
export interface Store<T> {
  get(): T;
  set(next: T | ((previous: T) => T)): void;
  subscribe(listener: () => void): () => void;
}

export type Readable<T> = Pick<Store<T>, 'get' | 'subscribe'>;

/** A place to announce that something happened; nothing is kept for those who come later. */
export interface Bus<Args extends unknown[]> {
  emit(...args: Args): void;
  on(listener: (...args: Args) => void): () => void;
}

export function createStore<T>(initial: T): Store<T> {
  let value = initial;
  const changed = createBus<[]>();
  return {
    get: () => value,
    set(next) {
      const after = typeof next === 'function' ? (next as (previous: T) => T)(value) : next;
      if (Object.is(after, value)) return;
      value = after;
      changed.emit();
    },
    subscribe: changed.on,
  };
}

/** Draws again when the store changes; with `pick`, only when the picked value does. */
export function useStore<T>(store: Readable<T>): T;
export function useStore<T, P>(store: Readable<T>, pick: (value: T) => P): P;
export function useStore<T, P>(store: Readable<T>, pick?: (value: T) => P): T | P {
  const read = () => (pick ? pick(store.get()) : store.get());
  return useSyncExternalStore(store.subscribe, read, read);
}

export function createBus<Args extends unknown[] = []>(): Bus<Args> {
  const listeners = new Set<{ call: (...args: Args) => void }>();
  return {
    emit(...args) {
      for (const listener of [...listeners]) {
        if (!listeners.has(listener)) continue;
        try {
          listener.call(...args);
        } catch (error) {
          console.warn('a listener failed', error);
        }
      }
    },
    on(call) {
      const listener = { call };
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
}
