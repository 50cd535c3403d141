import { useEffect, useState } from 'react';
import type { StoryGroup } from '#/contract/stories';
import type { Person } from '#/lib/person';
import { loadSurely } from '#/lib/serverBack';
import { onNewStoryEvent, onStoryActivityEvent } from '#/lib/stories/storyBuses';
import { prefetchStoryGroups } from '#/lib/stories/storyPrefetch';
import { social } from '#/social';

/** Somebody's live stories; null while there are none. They come again when what the viewer may see changes. */
export function useStoryOf(token: string, person: Person, withheld: boolean): StoryGroup | null {
  const [story, setStory] = useState<StoryGroup | null>(null);
  const { username, user_id } = person;
  useEffect(() => {
    // A person who was opened by name alone is looked up first.
    if (!user_id) return undefined;
    let shown = true;
    async function load() {
      const reply = await social.storyOfUser(token, { username, user_id });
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
  }, [token, username, user_id, withheld]);
  return story;
}
