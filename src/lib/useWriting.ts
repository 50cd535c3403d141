import { useEffect, useState } from 'react';
import { written } from '#/shared/written';
import { newClientId } from './clientId';
import { NoAnswer, TakenBack } from './insist';
import { useCloseWithOthers } from './overlayCount';
import { isOver } from './sessionEnd';
import { createStore, useStore, type Store } from './store';
import { holdUpdates, isAwaited, watchDrafts } from './unsavedWork';

/**
 * What somebody writes, with the id that all tries to send it carry and what the server may have of it. These belong
 * together: the next opening goes on with all of it, and an answer that comes late finds it there.
 */
export interface Writing<T> extends Store<T> {
  readonly first: T;
  /**
   * Brings the words to the server. If `work` fails, or answers false, the next opening has them, also when their author
   * has closed the page meanwhile. Otherwise they are done with, and it begins anew.
   */
  save: <Reply>(work: () => Promise<Reply>) => Promise<Reply>;
  /**
   * The same for something new. The server keeps the first try that arrives, and answers the others with it. `mend` gets
   * that answer if an earlier try said something else than this one `says`, and brings up to date what there is.
   */
  send: <Reply>(
    says: string,
    call: (clientId: string) => Promise<Reply>,
    mend?: (reply: Reply) => Promise<unknown>,
  ) => Promise<Reply>;
  /** The words have arrived: the next ones are something else, and the next opening begins anew. */
  drop: () => void;
  /** The words are on show, until the returned function is called. */
  show: (onClose?: OnClose<T>) => () => void;
  /** The user is led elsewhere: when the page closes, nothing is given up. */
  lead: () => void;
  /** The same where they leave by themselves for something else: nobody is asked to stay for the words. */
  setAside: () => void;
  /**
   * Their author has closed the page, and is to find them at the next opening all the same. Answers false if that is on
   * show already.
   */
  keep: () => boolean;
}

/** Called when the author closes the page, and when words change after that. Answers whether they are kept. */
export type OnClose<T> = (words: T) => boolean;

interface Tries {
  clientId: string;
  /** What the server may have. */
  said: ReadonlySet<string>;
  isAnswered: boolean;
}

/** Whether two say the same to their readers. Of objects only plain ones and lists are looked into. */
function saySame(one: unknown, other: unknown): boolean {
  if (typeof one === 'string' && typeof other === 'string') return written(one) === written(other);
  if (one === other || !isPlain(one) || !isPlain(other)) return one === other;
  const names = Object.keys(one);
  return (
    names.length === Object.keys(other).length &&
    names.every((name) => Object.hasOwn(other, name) && saySame(one[name], other[name]))
  );
}
function isPlain(value: unknown): value is Record<string, unknown> {
  return (
    Array.isArray(value) || (value instanceof Object && Object.getPrototypeOf(value) === Object.prototype)
  );
}

/** Whether there is something to keep. */
const isBegun = <T>({ get, first }: Writing<T>) => !saySame(get(), first);

const firstTry = (): Tries => ({ clientId: newClientId(), said: new Set(), isAnswered: true });

/** Words that wait for the next opening of their page, since `at`, in ms. */
const left = new Map<string, { writing: Writing<unknown>; at: number }>();
watchDrafts(() => [...left.values()].some(({ writing, at }) => isBegun(writing) && isAwaited(at)));
/** Tries whose page was closed without an answer. The same words, written again, are sent as the same thing. */
const unanswered = new Map<string, Tries>();

const isOfEnded = (about: string) => about.split(' ').some(isOver);

/** Drops the words of sessions that are over, whose pages may still close after that: nobody comes back to them. */
export function forgetWords(): void {
  for (const held of [left, unanswered])
    for (const about of held.keys()) if (isOfEnded(about)) held.delete(about);
}

function createWriting<T>(about: string, first: T): Writing<T> {
  const words = createStore(first);
  let tries = firstTry();
  /** Whether its page is open, and else how it was left: by its author alone, led elsewhere, or for something else. */
  let page: 'open' | 'closed' | 'led' | 'aside' = 'open';
  let keeps: OnClose<T> | undefined;
  let openings = 0;
  /** How many requests bring them to the server right now. */
  let saving = 0;
  /** They have arrived, and nobody has written on since. */
  let isDone = false;

  const writing: Writing<T> = {
    ...words,
    first,
    set(next) {
      isDone = false;
      words.set(next);
      if (page !== 'closed' || keeps?.(words.get()) !== false) return;
      if (left.get(about)?.writing === writing) left.delete(about);
    },
    async save(work) {
      const saved = words.get();
      saving += 1;
      try {
        const reply = await work();
        if (reply === false) return reply;
        tries = firstTry();
        if (words.get() === saved) writing.drop();
        return reply;
      } finally {
        saving -= 1;
      }
    },
    async send(says, call, mend) {
      const opening = openings;
      const reply = await writing.save(async () => {
        const before = unanswered.get(about);
        if (tries.said.size === 0 && before?.said.has(says)) tries = before;
        const mine = tries;
        const { said, isAnswered } = mine;
        Object.assign(mine, { said: new Set([...said, says]), isAnswered: false });
        let made;
        try {
          made = await call(mine.clientId);
        } catch (error) {
          if (!(error instanceof NoAnswer)) Object.assign(mine, { said, isAnswered });
          if (!(error instanceof TakenBack) || said.size === 0) throw error;
          // Whoever writes it again after that means something new.
          tries = firstTry();
          unanswered.delete(about);
          return writing.send(says, call, mend);
        }
        if ([...said].some((each) => each !== says)) await mend?.(made);
        if (unanswered.get(about) === mine) unanswered.delete(about);
        return made;
      });
      // Whoever has opened the page again meanwhile isn't offered what is there already.
      if (isDone && openings !== opening) writing.set(() => first);
      return reply;
    },
    drop() {
      isDone = true;
      tries = firstTry();
      if (left.get(about)?.writing === writing) left.delete(about);
    },
    show(onClose) {
      left.delete(about);
      page = 'open';
      keeps = onClose;
      openings += 1;
      return () => {
        if (isOfEnded(about)) return;
        if (page === 'open') page = 'closed';
        if (isDone) return;
        if (page !== 'closed' || saving > 0 || onClose?.(words.get())) {
          // The same page may have been open twice.
          if (isBegun(writing) || !left.has(about))
            left.set(about, { writing: writing as Writing<unknown>, at: page === 'aside' ? 0 : Date.now() });
          return;
        }
        if (!tries.isAnswered) unanswered.set(about, tries);
      };
    },
    // What was set aside stays so, wherever its author is led then.
    lead: () => void (page = page === 'aside' ? page : 'led'),
    setAside: () => void (page = 'aside'),
    keep() {
      if (page === 'open') return false;
      writing.lead();
      return true;
    },
  };
  return writing;
}

function begin<T>(about: string, start: T | (() => T)): Writing<T> {
  const first = start instanceof Function ? start() : start;
  const held = left.get(about)?.writing as Writing<T> | undefined;
  return held && (isBegun(held) || saySame(held.first, first)) ? held : createWriting(about, first);
}

/**
 * Like `useState`, for what people write on a page or sheet that closes when they are led elsewhere: its next opening
 * goes on with their words. Closing it themselves gives these up. `about` says whose the words are and what for;
 * `onClose` never changes.
 */
export function useWriting<T>(
  open: boolean,
  about: string,
  start: T | (() => T),
  onClose?: OnClose<T>,
): [value: T, write: Store<T>['set'], writing: Writing<T>] {
  const [begun, setBegun] = useState(() => ({ about, writing: begin(about, start) }));
  const now = begun.about === about ? begun : { about, writing: begin(about, start) };
  if (now !== begun) setBegun(now);
  const { writing } = now;
  const value = useStore(writing);
  useEffect(() => (open ? writing.show(onClose) : undefined), [open, writing, onClose]);
  const isHeld = open && !saySame(value, writing.first);
  useEffect(() => (isHeld ? holdUpdates() : undefined), [isHeld]);
  useCloseWithOthers(open, writing.lead);
  return [value, writing.set, writing];
}
