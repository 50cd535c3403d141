import { useEffect, useState } from 'react';
import {
  createCustomFeeds,
  type CustomFeeds,
  type CustomFeedsState,
  type FeedCalls,
  FOR_YOU,
} from '#/lib/posts/customFeeds';
import { useStore } from '#/lib/store';

/** The list that shows one feed at a time. It stays the same object. */
interface FeedList {
  getToken: () => string;
  state: { get: () => { feed: string } };
  choose: (feed: string) => unknown;
  /** The first page again. */
  load: () => unknown;
}

/** The user's own feeds above a list: a new one is chosen at once, a deleted one gives way to For You. */
export function useCustomFeeds(
  calls: FeedCalls,
  token: string,
  list: FeedList,
): CustomFeeds & { shown: CustomFeedsState } {
  const [feeds] = useState(() => {
    const isActive = ({ id }: { id: string }) => list.state.get().feed === id;
    return createCustomFeeds({
      calls,
      getToken: list.getToken,
      onMade: ({ id }) => void list.choose(id),
      onChanged: (feed) => void (isActive(feed) && list.load()),
      onRemoved: (feed) => void (isActive(feed) && list.choose(FOR_YOU)),
    });
  });
  useEffect(() => feeds.load(), [feeds, token]);
  return { ...feeds, shown: useStore(feeds.state) };
}
