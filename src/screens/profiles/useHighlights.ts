import { useCallback, useEffect, useState } from 'react';
import type { Highlight } from '#/contract/stories';
import { getProfileCache, putProfileCache } from '#/lib/profiles/profileCache';
import { loadSurely } from '#/lib/serverBack';
import { onHighlightsEvent } from '#/lib/stories/storyBuses';
import { social } from '#/social';

/**
 * Somebody's highlights, null for one's own. A load that fails leaves the row as it is. They come again when what the
 * viewer may see of the person changes.
 */
export function useHighlights(token: string, username: string | null, withheld = false) {
  const [kept] = useState(() => (username ? getProfileCache(token, username)?.highlights : undefined));
  const [highlights, setHighlights] = useState<Highlight[]>(kept ?? []);
  /** How much room they take can be told. */
  const [isKnown, setKnown] = useState(kept !== undefined);
  const load = useCallback(async () => {
    const reply = await social.listHighlights(token, username).finally(() => setKnown(true));
    const fresh = reply.highlights ?? [];
    setHighlights(fresh);
    if (username) putProfileCache(token, username, { highlights: fresh });
  }, [token, username]);
  const reload = useCallback(() => load().catch(() => undefined), [load]);
  useEffect(() => {
    const stops = [loadSurely(load), onHighlightsEvent(() => void reload())];
    return () => stops.forEach((stop) => stop());
  }, [load, reload, withheld]);
  return { highlights, setHighlights, reload, isKnown };
}
