import { useEffect, useState } from 'react';
import type { StoryGroup } from '#/contract/stories';
import type { Person } from '#/lib/person';
import { createLoader } from '#/lib/serverBack';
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
    const { load, stop } = createLoader(
      () => social.storyOfUser(token, { username, user_id }),
      ({ group }) => {
        if (group) prefetchStoryGroups([group]);
        setStory(group && group.items.length > 0 ? group : null);
      },
    );
    void load();
    const again = () => void load();
    const stops = [stop, onNewStoryEvent(again), onStoryActivityEvent(again)];
    return () => stops.forEach((end) => end());
  }, [token, username, user_id, withheld]);
  return story;
}
