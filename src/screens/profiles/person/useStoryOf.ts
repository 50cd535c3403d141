import { useEffect, useState } from 'react';
import type { StoryGroup } from '#/contract/stories';
import { loadSurely } from '#/lib/serverBack';
import { onNewStoryEvent, onStoryActivityEvent } from '#/lib/stories/storyBuses';
import { prefetchStoryGroups } from '#/lib/stories/storyPrefetch';
import { social } from '#/social';

/** Somebody's live stories; null while there are none. They come again when what the viewer may see changes. */
export function useStoryOf(token: string, username: string, withheld: boolean): StoryGroup | null {
  const [story, setStory] = useState<StoryGroup | null>(null);
  useEffect(() => {
    let shown = true;
    async function load() {
      const reply = await social.storyOfUser(token, username);
      if (!shown) return;
      const group = reply.group ?? null;
      if (group) prefetchStoryGroups([group]);
      setStory(group && group.items.length > 0 ? group : null);
    }
    const again = () => void load().catch(() => undefined);
    const stops = [loadSurely(load), onNewStoryEvent(again), onStoryActivityEvent(again)];
    return () => {
      shown = false;
      for (const stop of stops) stop();
    };
  }, [token, username, withheld]);
  return story;
}
