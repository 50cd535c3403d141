import { digest } from './ids';
import { refuse } from './refusal';
import { steadyNow } from './timers';

export type Limits = ReturnType<typeof createLimits>;

interface Guesses {
  /** Since the last lock-out. */
  count: number;
  lockedUntil: number;
  /** How long the next lock-out lasts. */
  nextLockMs: number;
}

const GUESSES_MOST = 20;
const FIRST_LOCK_MS = 600_000;
const DAY_MS = 86_400_000;
/** Whoever fell silent for so long begins anew. */
const FORGET_MS = DAY_MS;
const KEPT_MOST = 100_000;
/** Of wrong guesses at one thing in a day, from everywhere. One network's own locks stop it before. */
const WRONG_MOST = 200;

/**
 * Holds back whoever guesses passwords or floods an address. The counts live as long as the server runs, whatever its
 * clock is set to; `keptMost` is for tests.
 */
export function createLimits(keptMost = KEPT_MOST) {
  const counts = new Map<string, { count: number; until: number }>();
  /** By secret and network. */
  const guesses = createMemory<Guesses & { at: number }>(
    ({ nextLockMs }) => nextLockMs > FIRST_LOCK_MS,
    keptMost,
  );
  /** By what was guessed at: the wrong guesses of a day, from all networks. */
  const wrong = createMemory<{ count: number; until: number }>(({ count }) => count > GUESSES_MOST, keptMost);

  return {
    /** Counts one more; refuses when there have been `most` within the time. */
    count(key: string, most: number, seconds: number, refuseIt: () => void = refuseTooOften): void {
      const time = steadyNow();
      dropWhile(counts, ({ until }) => until <= time);
      const known = counts.get(key);
      const kept = known && known.until > time ? known : { count: 0, until: time + seconds * 1000 };
      if (kept.count >= most) refuseIt();
      counts.set(key, { ...kept, count: kept.count + 1 });
    },
    /** Forgets what was counted under the key, and under it in each network. */
    clear(key: string): void {
      for (const each of counts.keys()) if (each === key || each.startsWith(`${key} `)) counts.delete(each);
    },

    /**
     * Counts a guess at a secret, such as the password of an account, by somebody in a network. Many wrong ones lock
     * that network out, each time for twice as long; its owner comes in from everywhere else.
     */
    guess(secret: string, network: string): void {
      const time = steadyNow();
      guesses.dropWhile(({ at, lockedUntil }) => Math.max(at, lockedUntil) + FORGET_MS <= time);
      const key = digest(secret, network);
      const kept = guesses.get(key) ?? { count: 0, lockedUntil: 0, nextLockMs: FIRST_LOCK_MS };
      if (kept.lockedUntil > time) refuseTooOften(kept.lockedUntil - time);
      const isLast = kept.count + 1 >= GUESSES_MOST;
      guesses.set(key, {
        at: time,
        count: isLast ? 0 : kept.count + 1,
        lockedUntil: isLast ? time + kept.nextLockMs : 0,
        nextLockMs: isLast ? 2 * kept.nextLockMs : kept.nextLockMs,
      });
    },
    /** The guess was right: the wrong ones before it are forgotten. */
    guessed(secret: string, network: string): void {
      guesses.delete(digest(secret, network));
    },

    /** Refuses for the rest of the day what was guessed at too often, by however many networks. */
    refuseWorn(secret: string): void {
      const { count = 0, until = 0 } = wrong.get(digest(secret)) ?? {};
      const left = until - steadyNow();
      if (count >= WRONG_MOST && left > 0) refuseTooOften(left);
    },
    /** Counts a wrong guess for `refuseWorn`. */
    guessedWrong(secret: string): void {
      const time = steadyNow();
      wrong.dropWhile(({ until }) => until <= time);
      const key = digest(secret);
      const known = wrong.get(key);
      const kept = known && known.until > time ? known : { count: 0, until: time + DAY_MS };
      wrong.set(key, { ...kept, count: kept.count + 1 });
    },
  };
}

/**
 * Remembers so much and no more: the oldest go first. What weighs has room of its own: nobody washes a lock away by
 * guessing at thousands of other secrets, nor do thousands of locks leave new guesses uncounted.
 */
function createMemory<Entry>(weighs: (entry: Entry) => boolean, most: number) {
  const light = new Map<string, Entry>();
  const heavy = new Map<string, Entry>();
  const remove = (key: string) => light.delete(key) || heavy.delete(key);
  return {
    get: (key: string) => light.get(key) ?? heavy.get(key),
    set(key: string, entry: Entry): void {
      remove(key);
      (weighs(entry) ? heavy : light).set(key, entry);
      for (const entries of [light, heavy]) dropWhile(entries, () => entries.size > most);
    },
    delete: remove,
    dropWhile(isOver: (entry: Entry) => boolean): void {
      for (const entries of [light, heavy]) dropWhile(entries, isOver);
    },
  };
}

/** The oldest stand first. */
function dropWhile<Entry>(entries: Map<string, Entry>, isOver: (entry: Entry) => boolean): void {
  for (const [key, entry] of entries) {
    if (!isOver(entry)) return;
    entries.delete(key);
  }
}

function refuseTooOften(ms = 0): never {
  const minutes = Math.ceil(ms / 60_000);
  const wait =
    minutes > 90 ? `${Math.ceil(minutes / 60)} hours` : minutes > 1 ? `${minutes} minutes` : 'a few minutes';
  return refuse(429, `That was tried too often. Wait ${wait} and try again.`);
}
