import type { Db, Step } from './db';
import { guarded, inPieces } from './timers';

export type Leftovers = ReturnType<typeof createLeftovers>;

/** So many rows go at once, from as many places in each index: nobody else is answered meanwhile. */
export const PIECE = 30;
/** The disk may be full for a while. */
const AGAIN_MS = 10_000;

export const LEFTOVER_STEP: Step = {
  name: 'leftovers',
  sql: 'CREATE TABLE leftovers (kind TEXT NOT NULL, id TEXT NOT NULL, PRIMARY KEY (kind, id)) WITHOUT ROWID;',
};

/**
 * What a call leaves to be done, such as taking away who heard a deleted voice. It may be a hundred thousand rows: a few
 * go at once, the others piece by piece, also after a restart.
 */
export function createLeftovers(db: Db) {
  const kinds = new Map<string, (id: string) => boolean>();
  let isRunning = false;
  let closed = false;

  const leftovers = {
    /** `removeSome` takes away no more than a few pieces, and answers whether there may be more. */
    add: (kind: string, removeSome: (id: string) => boolean) => void kinds.set(kind, removeSome),

    remove(kind: string, id: string): void {
      if (!kinds.get(kind)?.(id)) return;
      db.run('INSERT OR IGNORE INTO leftovers (kind, id) VALUES (?, ?)', kind, id);
      db.afterCommit(leftovers.goOn);
    },

    /** Call it once all kinds are known, too. */
    goOn(): void {
      if (isRunning) return;
      isRunning = true;
      guarded(() =>
        inPieces(removeNext)
          .catch(tryLater)
          .finally(() => (isRunning = false)),
      );
    },

    close: () => void (closed = true),
  };
  return leftovers;

  function tryLater(error: Error): never {
    setTimeout(leftovers.goOn, AGAIN_MS).unref();
    throw error;
  }

  function removeNext(): boolean {
    const next = closed
      ? undefined
      : db.get<{ kind: string; id: string }>('SELECT kind, id FROM leftovers LIMIT 1');
    if (!next) return false;
    db.write(() => {
      if (kinds.get(next.kind)?.(next.id)) return;
      db.run('DELETE FROM leftovers WHERE kind = ? AND id = ?', next.kind, next.id);
    });
    return true;
  }
}
