import { useEffect, useMemo, useState } from 'react';
import { collapseAlbums, firstWaitOver, type AlbumRow } from '#/lib/chat/albums';
import type { ChatRow } from '#/lib/chat/conversation/types';

/** One row for each album; one whose missing pictures don't come shows after a while those that are there. */
export function useAlbumRows(all: ChatRow[]): AlbumRow[] {
  const [over, setOver] = useState(0);
  const rows = useMemo(() => collapsedNow(all, over), [all, over]);
  useEffect(() => {
    const next = firstWaitOver(rows);
    if (next === Infinity) return undefined;
    const timer = setTimeout(() => setOver(next), next * 1000 - Date.now());
    return () => clearTimeout(timer);
  }, [rows]);
  return rows;
}

/** The rows as they are now, or will be at `atLeast`, as a timer may fire a moment early. */
function collapsedNow(rows: ChatRow[], atLeast: number): AlbumRow[] {
  return collapseAlbums(rows, Math.max(atLeast, Date.now() / 1000));
}
