import { useCallback, useEffect, useState } from 'react';
import type { Highlight } from '#/contract/stories';
import { onHighlightsEvent } from '#/lib/stories/storyBuses';
import { social } from '#/social';

/** Somebody's highlights, null for one's own. A load that fails leaves the row as it is. */
export function useHighlights(token: string, username: string | null) {
  const [highlights, setHighlights] = useState<Highlight[]>([]);
  const reload = useCallback(async () => {
    const reply = await social.listHighlights(token, username).catch(() => null);
    if (reply) setHighlights(reply.highlights ?? []);
  }, [token, username]);
  useEffect(() => {
    void Promise.resolve().then(reload);
    return onHighlightsEvent(() => void reload());
  }, [reload]);
  return { highlights, setHighlights, reload };
}
