/*
 * Base classes for Expo's modules and shared objects: an emitter with a set of listeners for each
 * event, and empty hooks that are there to be called.
 */
import { safely } from './engine';

type Listener = (...given: unknown[]) => void;

export class EventEmitter {
  private readonly heard = new Map<string, Set<Listener>>();

  addListener(event: string, listener: Listener) {
    // In a set, a listener added twice is called once, and the first remove takes it away.
    const all = this.heard.get(event) ?? new Set();
    this.heard.set(event, all.add(listener));
    return { remove: () => void all.delete(listener) };
  }

  removeListener(event: string, listener: Listener): void {
    this.heard.get(event)?.delete(listener);
  }

  removeAllListeners(event: string): void {
    this.heard.delete(event);
  }

  emit(event: string, ...given: unknown[]): void {
    // Goes through a copy, so listeners may add or remove others meanwhile.
    for (const listener of [...(this.heard.get(event) ?? [])]) safely(() => listener(...given));
  }

  listenerCount(event: string): number {
    return this.heard.get(event)?.size ?? 0;
  }
}

export class NativeModule extends EventEmitter {
  startObserving(): void {}
  stopObserving(): void {}
  removeListeners(): void {}
}

export class SharedObject extends EventEmitter {
  release(): void {}
}

export class SharedRef extends SharedObject {}
