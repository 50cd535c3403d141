import { useCallback, useEffect, useState } from 'react';
import type { Highlight } from '#/contract/stories';
import type { Person } from '#/lib/person';
import { getProfileCache, putProfileCache } from '#/lib/profiles/profileCache';
import { loadSurely } from '#/lib/serverBack';
import { onHighlightsEvent } from '#/lib/stories/storyBuses';
import { social } from '#/social';

/**
 * Somebody's highlights, null for one's own. A load that fails leaves the row as it is. They come again when what the
 * viewer may see of the person changes.
 */
export function useHighlights(token: string, person: Person | null, withheld = false) {
  const { username, user_id } = person ?? {};
  const [kept] = useState(() => getProfileCache(token, person?.user_id)?.highlights);
  const [highlights, setHighlights] = useState<Highlight[]>(kept ?? []);
  /** Whether it is known how much room the highlights take. */
  const [isKnown, setKnown] = useState(kept !== undefined);
  const load = useCallback(async () => {
    // A person who was opened by name alone is looked up first.
    if (username !== undefined && !user_id) return;
    const whom = username === undefined ? null : { username, user_id };
    const reply = await social.listHighlights(token, whom).finally(() => setKnown(true));
    const fresh = reply.highlights ?? [];
    setHighlights(fresh);
    if (user_id) putProfileCache(token, user_id, { highlights: fresh });
  }, [token, username, user_id]);
  const reload = useCallback(() => load().catch(() => undefined), [load]);
  useEffect(() => {
    const stops = [loadSurely(load), onHighlightsEvent(() => void reload())];
    return () => stops.forEach((stop) => stop());
  }, [load, reload, withheld]);
  return { highlights, setHighlights, reload, isKnown };
}
