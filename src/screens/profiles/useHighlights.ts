import { useCallback, useEffect, useState } from 'react';
import type { Highlight } from '#/contract/stories';
import { getProfileCache, putProfileCache } from '#/lib/profiles/profileCache';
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
  const reload = useCallback(async () => {
    const reply = await social.listHighlights(token, username).catch(() => null);
    setKnown(true);
    if (!reply) return;
    const fresh = reply.highlights ?? [];
    setHighlights(fresh);
    if (username) putProfileCache(token, username, { highlights: fresh });
  }, [token, username]);
  useEffect(() => {
    void Promise.resolve().then(reload);
    return onHighlightsEvent(() => void reload());
  }, [reload, withheld]);
  return { highlights, setHighlights, reload, isKnown };
}
