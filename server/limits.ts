import { digest } from './ids';
import { refuse } from './refusal';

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
/** Whoever fell silent for so long begins anew. */
const FORGET_MS = 86_400_000;
const KEPT_MOST = 100_000;

/** Holds back whoever guesses passwords or floods an address. The counts live as long as the server runs. */
export function createLimits() {
  const counts = new Map<string, { count: number; until: number }>();
  /** By secret and network; whoever guessed last stands last. */
  const guesses = new Map<string, Guesses & { at: number }>();

  return {
    /** Counts one more; refuses when there have been `most` within the time. */
    count(key: string, most: number, seconds: number, refuseIt: () => void = refuseTooOften): void {
      const time = Date.now();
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
      const time = Date.now();
      dropWhile(guesses, ({ at, lockedUntil }) => Math.max(at, lockedUntil) + FORGET_MS <= time);
      const key = digest(secret, network);
      const kept = guesses.get(key) ?? { count: 0, lockedUntil: 0, nextLockMs: FIRST_LOCK_MS };
      if (kept.lockedUntil > time) refuseTooOften(kept.lockedUntil - time);
      const isLast = kept.count + 1 >= GUESSES_MOST;
      guesses.delete(key);
      guesses.set(key, {
        at: time,
        count: isLast ? 0 : kept.count + 1,
        lockedUntil: isLast ? time + kept.nextLockMs : 0,
        nextLockMs: isLast ? 2 * kept.nextLockMs : kept.nextLockMs,
      });
      dropWhile(guesses, () => guesses.size > KEPT_MOST);
    },
    /** The guess was right: the wrong ones before it are forgotten. */
    guessed(secret: string, network: string): void {
      guesses.delete(digest(secret, network));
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
