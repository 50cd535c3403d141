import { useEffect, useEffectEvent, useRef, useState, type Dispatch, type SetStateAction } from 'react';
import type { Cursor } from '#/contract';
import { createPaged, withMore, type Page, type Paged } from '#/lib/pages';
import { createLoader, type Loader } from '#/lib/serverBack';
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
  load: (token: string, setList: Dispatch<SetStateAction<Loaded<T>>>) => Promise<T[]>,
  { keep = false } = {},
): {
  list: Loaded<T>;
  setList: Dispatch<SetStateAction<Loaded<T>>>;
  reload: () => void;
  /** What is under way counts no more: it doesn't know of a change. To be followed by `reload`. */
  outdate: () => void;
} {
  const [list, setList] = useState<Loaded<T>>(null);
  const [opening, setOpening] = useState('');
  const key = open ? token : '';
  if (key !== opening) {
    setOpening(key);
    if (key && !keep) setList(null);
  }
  const ask = useEffectEvent(() => load(token, setList));
  const loader = useRef<Loader>(undefined);
  useEffect(() => {
    if (!open || !token) return undefined;
    const missed = () => setList((held) => (keep && held ? held : UNREACHED));
    loader.current = createLoader(() => ask(), setList, missed);
    void loader.current.load();
    return loader.current.stop;
  }, [open, token, keep]);
  const outdate = () => loader.current?.stop();
  return {
    list,
    setList,
    reload() {
      outdate();
      void loader.current?.load();
    },
    outdate,
  };
}

/** Such a list in pages. */
export function usePages<T extends { id: string }>(
  open: boolean,
  token: string,
  load: (token: string, before?: Cursor) => Promise<Page<T>>,
): Pick<ReturnType<typeof useList<T>>, 'list' | 'setList'> & { more: () => void } {
  /** The further pages of this opening. */
  const following = useRef<Paged<T>>(undefined);
  const { list, setList } = useList<T>(open, token, async (session, change) => {
    following.current?.stop();
    const mine = createPaged(
      (before) => load(session, before),
      (rows) => change((held) => withMore(held ?? [], rows)),
    );
    following.current = mine;
    return mine.renew(null, await load(session));
  });
  useEffect(() => () => following.current?.stop(), [open, token]);
  return { list, setList, more: () => following.current?.more() };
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
