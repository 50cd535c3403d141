import { useEffect, useState } from 'react';
import { useStore } from '#/lib/store';
import { createCustomFeeds, type CustomFeeds, type CustomFeedsState } from './customFeeds';
import { FOR_YOU, type ReelQueue } from '../reel/reelQueue';

/** The user's own feeds in the reel: a new one is chosen at once, a deleted one gives way to For You. */
export function useCustomFeeds(queue: ReelQueue, token: string): CustomFeeds & { shown: CustomFeedsState } {
  const [feeds] = useState(() => {
    const isActive = ({ id }: { id: string }) => queue.state.get().feed === id;
    return createCustomFeeds({
      getToken: queue.getToken,
      onMade: ({ id }) => void queue.choose(id),
      onChanged: (feed) => void (isActive(feed) && queue.load()),
      onRemoved: (feed) => void (isActive(feed) && queue.choose(FOR_YOU)),
    });
  });
  useEffect(() => feeds.load(), [feeds, token]);
  return { ...feeds, shown: useStore(feeds.state) };
}
