import { useCallback, useState } from 'react';
import { mediaUrl } from '#/media/key';

/** How often a story's media is tried again. */
const MOST_RELOADS = 8;
export const AFTER_ERROR_MS = 700;

/** How long a video may take until its first picture; each try gets longer. */
export function videoPatience(reloads: number): number {
  return 4_000 + 1_500 * reloads;
}

/** A media address that stays as it is while the media plays, and is made anew for each new try. */
export function useReloads(mediaId: string) {
  const [tried, setTried] = useState(() => ({ count: 0, address: mediaUrl(mediaId) }));
  const reload = useCallback(
    () =>
      setTried((held) =>
        held.count < MOST_RELOADS
          ? { count: held.count + 1, address: numbered(mediaUrl(mediaId), held.count + 1) }
          : held,
      ),
    [mediaId],
  );
  return { ...tried, reload };
}

/** A browser doesn't ask again for an address that has just failed. */
function numbered(address: string, count: number): string {
  return `${address}${address.includes('?') ? '&' : '?'}r=${count}`;
}
