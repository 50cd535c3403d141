import type { DmEvent } from '#/contract/events';

type Listener = (event: DmEvent) => void;

const listeners = new Set<Listener>();

/** Tells of every direct message that arrives, by poll, push or chat list. A listener added twice is called once. */
export function onIncomingDm(listener: Listener): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export function emitIncomingDm(event: DmEvent): void {
  for (const listener of [...listeners]) {
    try {
      listener(event);
    } catch (error) {
      console.warn('a listener failed', error);
    }
  }
}
