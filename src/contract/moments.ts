import type { PostAnalytics } from './analytics';
import type { Cursor, Nothing, Place, Retried } from './index';
import type { MomentEdit } from './overlays';
import type { Named, UserSummary } from './user';

/** A photo or video post. */
export interface MomentPost {
  id: string;
  author: UserSummary;
  /** The author's username. */
  handle?: string;
  mine: boolean;
  following: boolean;
  liked: boolean;
  likes?: number;
  saved: boolean;
  comments: number;
  shares: number;
  views: number;
  caption: string;
  /** Lower case, without "#". */
  tags: string[];
  media_kind: 'image' | 'video';
  media_id: string;
  /** The rendition that feeds play; absent: `media_id`. */
  play_id?: string;
  /** A still picture of the video. */
  poster_id?: string;
  duration_s: number;
  /** Width / height; absent: measure the picture. */
  aspect?: number;
  edit: MomentEdit | null;
  created_at: number;
  /** Its author is somebody else with a private account: it isn't for everybody who sees a story. */
  followers_only?: boolean;
  /** Only for its author: the id that their phone gave it. */
  client_id?: string;
}

export interface MomentPage {
  posts: MomentPost[];
  has_more?: boolean;
  next_before?: Cursor | null;
}

export interface MomentTagPage {
  tag: string;
  posts: MomentPost[];
  /** Of all Moments with the tag. */
  count: number;
  next_before: Cursor | null;
}

/** One thing that somebody did with a Moment. */
export interface MomentFeedEvent {
  post_id: string;
  event_type: 'view' | 'replay' | 'profile' | 'follow';
  source?: 'foryou' | 'custom' | 'tag' | 'dm';
  dwell_ms?: number;
  watch_ms?: number;
  watch_fraction?: number;
}

export interface MomentCalls {
  '/visual/create': {
    body: Retried & {
      caption: string;
      media_kind: 'image' | 'video';
      media_ref: string;
      duration_s: number;
      tags: string[];
      edit: MomentEdit | null;
    };
    reply: MomentPost & { audience: 'everyone' | 'followers' };
  };
  '/visual/feed': { body: { before: Cursor | null; limit?: number; exclude?: string[] }; reply: MomentPage };
  '/visual/feeds/posts': {
    body: { feed_id: string; exclude?: string[] | null; limit?: number };
    reply: MomentPage;
  };
  /** At most 50 events a call. */
  '/visual/feed/events': { body: { events: MomentFeedEvent[] }; reply: Nothing };
  '/visual/feedback': { body: { post_id: string; interested: boolean }; reply: Nothing };
  '/visual/user': { body: Named & Place; reply: MomentPage };
  '/visual/tag': { body: { tag: string; before: Cursor | null }; reply: MomentTagPage };
  '/visual/get': { body: { post_id: string }; reply: MomentPost };
  '/visual/delete': { body: { post_id: string }; reply: Nothing };
  /** Counts a share to another app. */
  '/visual/share': { body: { post_id: string }; reply: Nothing };
  /** Answers only what changed; callers lay it over their copy. */
  '/visual/like': { body: { post_id: string; on: boolean }; reply: { liked: boolean; likes: number } };
  '/visual/save': { body: { post_id: string; on: boolean }; reply: { saved: boolean } };
  '/visual/saved': { body: { before: Cursor | null }; reply: MomentPage };
  '/visual/analytics': { body: { post_id: string }; reply: PostAnalytics };
}
