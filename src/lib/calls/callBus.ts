import type { CallEvent } from '#/contract/events';

type Listener = (event: CallEvent) => void;

const listeners = new Set<Listener>();

/**
 * What concerns a running call; each call takes the events of its own. Who listens when an event comes gets it, also
 * when another listener takes them off meanwhile, and one that fails keeps it from nobody.
 */
export function emitCallEvent(event: CallEvent): void {
  for (const listener of [...listeners]) {
    try {
      listener(event);
    } catch (error) {
      console.warn('a call listener failed', error);
    }
  }
}

export function onCallEvent(listener: Listener): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}
