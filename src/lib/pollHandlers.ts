import type { PollEvent } from '#/contract/events';

export type EventOf<T extends PollEvent['type']> = Extract<PollEvent, { type: T }>;

/** Whose events these are. */
export interface EventAccount {
  token: string;
  userId: string;
  /** When the server was asked for them (`askedNow`). Absent: it tells of its own accord, and nothing is newer. */
  asked?: number;
}

/** What an area does about the events of the long poll that concern it. The shell's dispatcher joins them all. */
export type PollHandlers<Context = EventAccount> = {
  [T in PollEvent['type']]?: (event: EventOf<T>, context: Context) => void;
};
