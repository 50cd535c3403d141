import type { PushData } from '#/contract/events';
import type { Db } from '../db';

export type Push = ReturnType<typeof createPush>;

/** The way out to phones whose app is closed. Whoever has a service for it takes the pushes with `deliverBy`. */
export function createPush(db: Db) {
  let deliver: (push: PushData) => void = () => undefined;
  return {
    /** Leaves once the call has done its work. */
    send: (push: PushData) => db.afterCommit(() => deliver(push)),
    deliverBy(service: (push: PushData) => void): void {
      deliver = service;
    },
  };
}
