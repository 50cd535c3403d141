import type { CallEvent } from '#/contract/events';

type Listener = (event: CallEvent) => void;

const listeners = new Set<Listener>();

/**
 * Hands an event to the running calls, each of which takes its own. All who listen when it comes get it, even if
 * another listener removes them meanwhile or fails.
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
