import type { Nothing } from './index';

/** A feed that somebody put together from topics. */
export interface CustomFeed {
  id: string;
  name: string;
  /** Ids of `FeedGenre`s. */
  genres: string[];
}

export interface FeedGenre {
  id: string;
  label: string;
}

type ListFeeds = { body: object; reply: { feeds: CustomFeed[] } };
type CreateFeed = { body: { name: string; genres: string[] }; reply: CustomFeed };
type UpdateFeed = { body: { feed_id: string; name?: string; genres?: string[] }; reply: CustomFeed };
type DeleteFeed = { body: { feed_id: string }; reply: Nothing };

export interface FeedCalls {
  /** Topics for both kinds of feed; `max` of them a feed. */
  '/feeds/genres': { body: object; reply: { genres: FeedGenre[]; max: number } };

  '/feeds/list': ListFeeds;
  '/feeds/create': CreateFeed;
  '/feeds/update': UpdateFeed;
  '/feeds/delete': DeleteFeed;

  '/visual/feeds/list': ListFeeds;
  '/visual/feeds/create': CreateFeed;
  '/visual/feeds/update': UpdateFeed;
  '/visual/feeds/delete': DeleteFeed;
}
