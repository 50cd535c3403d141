import { useCallback, useEffect, useMemo, useState } from 'react';
import type { Highlight } from '#/contract/stories';
import type { Person } from '#/lib/person';
import { getProfileCache, putProfileCache } from '#/lib/profiles/profileCache';
import { createLoader } from '#/lib/serverBack';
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
  const row = useMemo(() => {
    const whom = username === undefined ? null : { username, user_id };
    return createLoader(
      () => social.listHighlights(token, whom),
      ({ highlights: fresh = [] }) => {
        setHighlights(fresh);
        setKnown(true);
        if (user_id) putProfileCache(token, user_id, { highlights: fresh });
      },
      () => setKnown(true),
    );
  }, [token, username, user_id]);
  // A person who was opened by name alone is looked up first.
  const isSought = username !== undefined && !user_id;
  const reload = useCallback(async () => {
    row.stop();
    if (!isSought) await row.load();
  }, [row, isSought]);
  useEffect(() => {
    void reload();
    const stops = [row.stop, onHighlightsEvent(() => void reload())];
    return () => stops.forEach((stop) => stop());
  }, [row, reload, withheld]);
  return { highlights, setHighlights, reload, isKnown };
}
