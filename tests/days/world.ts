import type { Parted } from './blocks';
import type { Chance } from './chance';
import type { Clock } from './clock';
import type { Network } from './network';
import type { Phone } from './phone';
import type { DayServer } from './server';
import type { AllTyped } from './typed';
import type { Account } from './yesterday';

/** A phone and who holds it. */
export interface Hand {
  phone: Phone;
  /** Whose app it is now, or was last. */
  readonly owner: Account;
  /** The next time that they do something, in ms. */
  nextAt: number;
}

/** What the app has told somebody, whatever was on the screen. */
export interface Toast {
  /** The name of the phone. */
  on: string;
  /** In whose account. */
  by: string;
  text: string;
  /** In ms. */
  at: number;
}

export interface Day {
  chance: Chance;
  clock: Clock;
  server: DayServer;
  network: Network;
  people: Account[];
  /** Ids of what they have published the day before. */
  moments: string[];
  /** Id of the group in which all of them are. */
  group: string;
  hands: Hand[];
  parted: Parted;
  toasts: Toast[];
  typed: AllTyped;
  disturb(hand: Hand, how: Disturbance): void;
  /** Writes a line of the day's log. */
  tell(text: string): void;
}

/** One kind of thing that people do in the app, and what must have become of it at the day's end. */
export interface Habit {
  /** What people do, and how often as against all other acts. One that isn't possible just now does nothing. */
  acts: [share: number, act: (hand: Hand) => void][];
  disturbed?(hand: Hand, how: Disturbance): void;
  /** A toast told this. */
  told?(hand: Hand, text: string): void;
  /** The open chat shows something new to whoever holds the phone. */
  looks?(hand: Hand): void;
  /** An alert of that title came up. */
  asked?(hand: Hand, title: string): void;
  /** All lines are good again: ends what still holds others up. */
  clearWay?(): Promise<void>;
  /** All is quiet, and nobody has opened a chat since: what people should have been told by now, and weren't. */
  findUntold?(hand: Hand): string[];
  /** After that: whoever was told of a failure tries again. */
  mend?(): Promise<void>;
  /** What phones show wrongly to whoever uses them now. */
  look?(): Promise<string[]>;
  /** What the server has that it mustn't have, and what it lacks. */
  faults?(): string[];
}

/**
 * The app told its user that something went wrong, was ended by the system, went to another of its accounts, or is to
 * log out of this one.
 */
export type Disturbance = 'told' | 'ended' | 'switched' | 'left';

/** Longer than anything waits before it tries again. */
export const PATIENCE_MS = 12_000;
/** What was done so long before the app ended is on the phone's disk. */
export const KEPT_MS = 1_000;
/** An opened chat has loaded by then. */
export const LOOK_MS = 1_500;
