import { useEffect, useEffectEvent, useRef, useState, type Dispatch, type SetStateAction } from 'react';
import type { Cursor } from '#/contract';
import { loadSurely } from '#/lib/serverBack';
import { UNREACHED } from '#/lib/unreached';

/** null while it loads. */
export type Loaded<T> = T[] | null;

/**
 * A list that loads at each opening of its page, `UNREACHED` when that fails, until the server is back. Only the
 * newest opening's answer counts. `keep` shows the old list meanwhile.
 */
export function useList<T>(
  open: boolean,
  token: string,
  load: (token: string) => Promise<T[]>,
  { keep = false } = {},
): { list: Loaded<T>; setList: Dispatch<SetStateAction<Loaded<T>>>; reload: () => void } {
  const [list, setList] = useState<Loaded<T>>(null);
  const [opening, setOpening] = useState('');
  const key = open ? token : '';
  if (key !== opening) {
    setOpening(key);
    if (key && !keep) setList(null);
  }
  const run = useRef(0);
  async function start() {
    const mine = ++run.current;
    try {
      const rows = await load(token);
      if (mine === run.current) setList(rows);
    } catch (error) {
      if (mine !== run.current) return;
      setList((held) => (keep && held ? held : UNREACHED));
      throw error;
    }
  }
  const begin = useEffectEvent(start);
  useEffect(() => {
    if (!open || !token) return undefined;
    const stop = loadSurely(() => begin());
    return () => {
      run.current += 1;
      stop();
    };
  }, [open, token]);
  return { list, setList, reload: () => void start().catch(() => undefined) };
}

interface Page<T> {
  rows: T[];
  /** null at the end. */
  next: Cursor | null;
}

/** Such a list in pages. One that fails is asked for again at the next `more`, or once the server is back. */
export function usePages<T extends { id: string }>(
  open: boolean,
  token: string,
  load: (token: string, before?: Cursor) => Promise<Page<T>>,
): { list: Loaded<T>; more: () => void } {
  /** What follows in this opening; `next` is null while it loads, too. */
  const following = useRef({ next: null as Cursor | null, stop: () => {} });
  const { list, setList } = useList(open, token, async (session) => {
    following.current.stop();
    const mine = { next: null as Cursor | null, stop: () => {} };
    following.current = mine;
    const { rows, next } = await load(session);
    mine.next = next;
    return rows;
  });
  useEffect(() => () => following.current.stop(), [open, token]);

  function more() {
    const mine = following.current;
    const before = mine.next;
    if (before === null) return;
    mine.next = null;
    mine.stop();
    mine.stop = loadSurely(
      () => load(token, before),
      ({ rows, next }) => {
        mine.next = next;
        setList((held) => {
          const known = new Set(held?.map(({ id }) => id));
          return [...(held ?? []), ...rows.filter(({ id }) => !known.has(id))];
        });
      },
      () => {
        mine.next = before;
      },
    );
  }
  return { list, more };
}

/** Whom a request is under way for. */
export function usePending() {
  const [pending, setPending] = useState<ReadonlySet<string>>(new Set());
  return {
    isPending: (userId: string) => pending.has(userId),
    /** Failures are silent: the button works again. */
    async during(userId: string, work: () => Promise<void>) {
      setPending((held) => new Set(held).add(userId));
      await work().catch(() => undefined);
      setPending((held) => new Set([...held].filter((id) => id !== userId)));
    },
  };
}
