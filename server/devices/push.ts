import type { PushData } from '#/contract/events';
import type { Db } from '../db';

export type Push = ReturnType<typeof createPush>;

/** Pushes to phones whose app is closed. A push service takes them over with `deliverBy`. */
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
