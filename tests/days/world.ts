import type { Chance } from './chance';
import type { Clock } from './clock';
import type { Network } from './network';
import type { Phone } from './phone';
import type { DayServer } from './server';
import type { Account } from './yesterday';

/** A phone and who holds it. */
export interface Hand {
  phone: Phone;
  owner: Account;
  /** The next time that they do something, in ms. */
  nextAt: number;
}

export interface Day {
  chance: Chance;
  clock: Clock;
  server: DayServer;
  network: Network;
  people: Account[];
  /** Ids of what they have published the day before. */
  moments: string[];
  hands: Hand[];
  /** Writes a line of the day's log. */
  tell(text: string): void;
}

/** One kind of thing that people do in the app, and what must have become of it at the day's end. */
export interface Habit {
  /** How often, as against all others, and what: nothing where it isn't possible just now. */
  acts: [share: number, act: (hand: Hand) => void][];
  /** The app has told its user that something went wrong, or was ended. */
  disturbed?(hand: Hand, isEnded: boolean): void;
  /** All lines are good again: whoever was told of a failure tries again. */
  mend?(): Promise<void>;
  /** What isn't as it must be. */
  faults(): Promise<string[]>;
}

/** Longer than anything waits before it tries again. */
export const PATIENCE_MS = 12_000;
/** An opened chat has loaded by then. */
export const LOOK_MS = 1_500;
