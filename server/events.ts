import type { PollEvent } from '#/contract/events';
import type { Db } from './db';
import { now } from './ids';
import { isSamePage } from './pages';
import { guarded, repeat } from './timers';
import { createFairQueue, type FairQueue } from './turns';

export interface Batch {
  /** The number to ask on from. */
  cursor: number;
  events: PollEvent[];
}

export interface Wait {
  userId: string;
  /** The page that asks: its own changes are no news to it. */
  page: string;
  /** The last number that the caller has; -1 when it only wants to know where the log stands. */
  after: number;
  ms: number;
  /** Ends the wait early, as the caller has gone. */
  signal: AbortSignal;
}

interface Held {
  page: string;
  /** Something came: answer after the gathering time. */
  gather(): void;
  end(): void;
}

export type Events = ReturnType<typeof createEvents>;

/** The first event goes out at once; what follows it this quickly waits, to go out together. */
const GATHER_MS = 30;
const BATCH_SIGNS = 500_000;
/** So many events are looked at in one go. */
const STEP = 200;
/** So many people are told in one go. */
const TOLD_AT_ONCE = 500;
const KEEP_SECONDS = 600;
const KEEP_PER_USER = 1000;
/** Often, so that little is cleared away at a time: nobody is answered meanwhile. */
const SWEEP_MS = 5_000;
const SWEPT_AT_ONCE = 10_000;

/**
 * What the long polls of each user are told: a log whose numbers rise for ever, also over restarts. Reading takes its
 * person's turn in the queue.
 */
export function createEvents(db: Db, queue: FairQueue = createFairQueue()) {
  const waiting = new Map<string, Set<Held>>();
  /** By user: how many events came since the user's log was last cut to its length. */
  const grown = new Map<string, number>();
  const stopSweep = repeat(forgetOld, SWEEP_MS);
  /** By user: when a held poll was last ended by news. */
  const toldAt = new Map<string, number>();
  const standing: ((userId: string) => PollEvent[])[] = [];
  let closed = false;

  /**
   * Tells an event to one user or several, once what the call wrote is there to stay. `except` names a
   * page that made the change itself and needs no news of it.
   */
  function emit(to: string | Iterable<string>, event: PollEvent, except: string | null = null): void {
    const users = [...new Set(typeof to === 'string' ? [to] : to)];
    if (users.length === 0) return;
    tell(users, JSON.stringify(event), except);
  }

  /** All followers of somebody well known would hold up everybody: after the first ones, others come in between. */
  function tell(all: string[], body: string, except: string | null): void {
    const users = all.slice(0, TOLD_AT_ONCE);
    const others = all.slice(TOLD_AT_ONCE);
    const goOn = () => {
      if (!closed) tell(others, body, except);
    };
    if (others.length > 0) db.afterCommit(() => queue('', () => void guarded(goOn)));
    db.write(() => {
      for (const user of users) {
        db.insert('events', { account_id: user, except_page: except, body, created_at: now() });
        grown.set(user, (grown.get(user) ?? 0) + 1);
      }
    });
    db.afterCommit(() => {
      for (const user of users) {
        for (const held of waiting.get(user) ?? []) if (!isFrom(held.page, except)) held.gather();
      }
    });
  }

  /** Answers what came after the cursor, as soon as there is something. */
  async function wait({ userId, page, after, ms, signal }: Wait): Promise<Batch> {
    const newest = newestNumber();
    if (after < 0 || after > newest) {
      return { cursor: newest, events: standing.flatMap((eventsFor) => eventsFor(userId)) };
    }
    const hasNews = db.get('SELECT 1 FROM events WHERE account_id = ? AND id > ? LIMIT 1', userId, after);
    const holdIt = () => hold(userId, page, ms, signal);
    const readNow = () => (signal.aborted ? { cursor: after, events: [] } : read(userId, page, after));
    const readOrHold = () => {
      const batch = readNow();
      // In the same step, or what comes in between would be missed.
      return batch.events.length > 0 || closed ? batch : holdIt();
    };
    const found = await (hasNews || closed ? inTurn(userId, readOrHold) : holdIt());
    // A server that stops waits for no turn: its database closes soon.
    return found ?? (closed ? readNow() : inTurn(userId, readNow));
  }

  function inTurn<T>(userId: string, work: () => T | Promise<T>): Promise<T> {
    return new Promise((resolve, reject) => {
      queue(userId, () => {
        try {
          resolve(work());
        } catch (error) {
          reject(error as Error);
        }
      });
    });
  }

  function hold(userId: string, page: string, ms: number, signal: AbortSignal): Promise<undefined> {
    return new Promise((resolve) => {
      const mine = waiting.get(userId) ?? new Set();
      const held: Held = { page, gather, end };
      waiting.set(userId, mine.add(held));
      let timer = setTimeout(end, ms);
      let gathering = false;
      signal.addEventListener('abort', end);
      if (signal.aborted) end();

      function gather() {
        if (gathering) return;
        gathering = true;
        const isBurst = Date.now() - (toldAt.get(userId) ?? 0) < GATHER_MS;
        if (!isBurst) return tell();
        clearTimeout(timer);
        timer = setTimeout(tell, GATHER_MS);
      }
      function tell() {
        toldAt.set(userId, Date.now());
        end();
      }
      function end() {
        clearTimeout(timer);
        signal.removeEventListener('abort', end);
        mine.delete(held);
        if (mine.size === 0 && waiting.get(userId) === mine) waiting.delete(userId);
        resolve(undefined);
      }
    });
  }

  /** As much as a phone can take at once; the rest comes with its next poll. */
  function read(userId: string, page: string, after: number): Batch {
    const newest = newestNumber();
    const events: PollEvent[] = [];
    let cursor = after;
    let room = BATCH_SIGNS;
    for (;;) {
      // Their bodies apart: a page's own events may be many and long, and aren't read.
      const rows = db.all<{ id: number; except_page: string | null }>(
        `SELECT id, except_page FROM events WHERE account_id = ? AND id > ? ORDER BY id LIMIT ${STEP}`,
        userId,
        cursor,
      );
      for (const { id, except_page: except } of rows) {
        if (!isFrom(page, except)) {
          const { body } = db.get<{ body: string }>('SELECT body FROM events WHERE id = ?', id)!;
          room -= body.length;
          // One that is too long for any batch comes alone.
          if (room < 0 && events.length > 0) return { cursor, events };
          events.push(JSON.parse(body) as PollEvent);
        }
        cursor = id;
      }
      if (rows.length < STEP) return { cursor: newest, events };
    }
  }

  function newestNumber(): number {
    return db.get<{ seq: number }>("SELECT seq FROM sqlite_sequence WHERE name = 'events'")?.seq ?? 0;
  }

  function release(userId: string): void {
    for (const held of [...(waiting.get(userId) ?? [])]) held.end();
  }

  /** Numbers rise with time, so the old ones stand at the beginning, and only they are looked at. */
  function forgetOld(): void {
    db.write(() => {
      db.run(
        `DELETE FROM events WHERE id < min(
           coalesce(
             (SELECT id FROM events WHERE created_at >= ? ORDER BY id LIMIT 1),
             (SELECT max(id) + 1 FROM events)),
           (SELECT min(id) FROM events) + ${SWEPT_AT_ONCE})`,
        now() - KEEP_SECONDS,
      );
      for (const [user, count] of grown) if (count >= KEEP_PER_USER) cut(user);
    });
    for (const [user, at] of toldAt) if (Date.now() - at > GATHER_MS) toldAt.delete(user);
  }

  function cut(user: string): void {
    grown.delete(user);
    db.run(
      `DELETE FROM events WHERE account_id = :user AND id <= (
         SELECT id FROM events WHERE account_id = :user ORDER BY id DESC LIMIT 1 OFFSET :kept)`,
      { user, kept: KEEP_PER_USER },
    );
  }

  return {
    emit,
    wait,
    /** What was told before and still holds: an app that begins hears of it with its first poll. */
    tellOnStart: (eventsFor: (userId: string) => PollEvent[]) => void standing.push(eventsFor),
    /** Ends the user's held polls at once, such as after a sign-out or a suspension: each is then told how it stands. */
    release: (userId: string) => db.afterCommit(() => release(userId)),
    isListening: (userId: string) => waiting.has(userId),
    close() {
      closed = true;
      stopSweep();
      [...waiting.keys()].forEach(release);
    },
  };
}

function isFrom(page: string, except: string | null): boolean {
  return except !== null && isSamePage(page, except);
}
