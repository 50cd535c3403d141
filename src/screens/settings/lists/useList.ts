import { useEffect, useEffectEvent, useRef, useState, type Dispatch, type SetStateAction } from 'react';

/** null while it loads. */
export type Loaded<T> = T[] | null;

/**
 * A list that loads at each opening of its page, an empty one when that fails. Only the newest opening's answer
 * counts. `keep` shows the old list meanwhile.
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
  function start() {
    const mine = ++run.current;
    void load(token).then(
      (rows) => mine === run.current && setList(rows),
      () => mine === run.current && setList((held) => (keep && held ? held : [])),
    );
  }
  const begin = useEffectEvent(start);
  useEffect(() => {
    if (!open || !token) return undefined;
    begin();
    return () => {
      run.current += 1;
    };
  }, [open, token]);
  return { list, setList, reload: start };
}

/** Whom a request is under way for. */
export function usePending() {
  const [names, setNames] = useState<ReadonlySet<string>>(new Set());
  return {
    isPending: (username: string) => names.has(username),
    /** Failures are silent: the button works again. */
    async during(username: string, work: () => Promise<void>) {
      setNames((held) => new Set(held).add(username));
      await work().catch(() => undefined);
      setNames((held) => new Set([...held].filter((name) => name !== username)));
    },
  };
}
