import type { TakedownKind } from './admin';
import type { PostAnalytics } from './analytics';
import type { Cursor, Nothing, Place, Retried } from './index';
import type { NamedOrMe, UserSummary } from './user';

/** A voice post, told from the reader's side. */
export interface VoicePostRecord {
  id: string;
  author: UserSummary;
  caption: string;
  /** Topic words, joined by blanks. */
  topic: string;
  media_id: string;
  duration_s: number;
  likes: number;
  liked: boolean;
  following: boolean;
  mine: boolean;
  created_at: number;
  comments: number;
  shares: number;
  views: number;
  reposts: number;
  saved: boolean;
  reposted: boolean;
  /** Covered as sensitive until tapped. */
  blurred: boolean;
  /** Its author is somebody else with a private account: it isn't for everybody who sees a story. */
  followers_only?: boolean;
  /** What was said, "" until the server has worked it out. */
  auto_caption: string;
  auto_caption_lang: string;
  auto_caption_words: CaptionWord[];
  /** English, for a caption in another language. */
  auto_caption_translated: string;
  auto_caption_translated_words: CaptionWord[];
  /** Only for its author: the id that their phone gave it. */
  client_id?: string;
  /** Only while the server still works on a new post. */
  processing?: VoiceProcessingState;
  /** Only in a playlist's posts. */
  pinned_in_playlist?: boolean;
}

/** `start` and `end` in seconds of the recording. */
export interface CaptionWord {
  word: string;
  start: number;
  end?: number;
}

export interface VoiceProcessingState {
  stage: 'queued' | 'transcribing' | 'finishing';
  /** 0 to 1. */
  progress: number;
  elapsed_s: number;
}

export type FeedAction = 'like' | 'repost' | 'save' | 'follow' | 'comment' | 'share_external' | 'profile_tap';

/** How somebody met one post of a list. */
export interface FeedEvent {
  post_id: string;
  dwell_s: number;
  listen_fraction: number;
  replays: number;
  actions: FeedAction[];
  /** Place in the list, from 0. */
  position: number;
}

export interface VoicePage {
  posts: VoicePostRecord[];
  /** false once nothing is left outside `exclude` and this page. */
  more: boolean;
}

/** A page of somebody's list, the newest first. */
export interface VoiceListPage {
  posts: VoicePostRecord[];
  /** Where the next page begins; null at the end. */
  next_before?: Cursor | null;
}

export interface VoiceCalls {
  '/feed': {
    body: {
      scope: 'home' | 'foryou';
      before: Cursor | null;
      /** Ids already shown. */
      exclude: string[] | null;
      paged: boolean;
      limit?: number;
      requeue?: true;
    };
    reply: VoicePage;
  };
  '/feeds/posts': { body: { feed_id: string; exclude: string[] | null; limit?: number }; reply: VoicePage };
  /** At most 50 events a call. */
  '/feed/events': {
    body: { events: FeedEvent[]; sid: string | null; feed_id: string | null; source?: string };
    reply: Nothing;
  };

  /** null: the caller's own. */
  '/posts/user': {
    body: NamedOrMe & Place;
    /** `private`: withheld from the caller. */
    reply: VoiceListPage & { private: boolean };
  };
  '/posts/reposts': {
    body: NamedOrMe & Place;
    reply: VoiceListPage;
  };
  '/posts/saved': { body: Place; reply: VoiceListPage };
  '/posts/get': { body: { post_id: string }; reply: VoicePostRecord };
  '/posts/create': {
    /** If the server knows the `client_id`, it brings the post's caption and topic up to date. */
    body: Retried & { caption: string; topic: string; duration_s: number; audio_ref: string | null };
    reply: VoicePostRecord;
  };
  '/posts/delete': { body: { post_id: string }; reply: Nothing };
  /**
   * Removes the caller's post, Moment, story, comment or note of that `client_id`, wherever it is. A request under the
   * same id that comes later is refused.
   */
  '/posts/take_back': { body: { client_id: string }; reply: Nothing };
  /** Whether a post of the caller's under that `client_id` is there; `sent` is null for none. */
  '/posts/sent': { body: { client_id: string }; reply: { sent: { kind: TakedownKind; id: string } | null } };
  '/like': { body: { post_id: string; on: boolean }; reply: { likes: number } };
  '/posts/save': { body: { post_id: string; on: boolean }; reply: Nothing };
  '/posts/repost': { body: { post_id: string; on: boolean }; reply: { reposts: number } };
  '/posts/view': { body: { post_id: string }; reply: Nothing };
  /** Counts a share to another app. */
  '/posts/share': { body: { post_id: string }; reply: Nothing };
  '/posts/feedback': { body: { post_id: string; interested: boolean }; reply: Nothing };
  '/posts/analytics': { body: { post_id: string }; reply: PostAnalytics };
}
