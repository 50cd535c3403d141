import type { PostComment } from './comments';
import type { Nothing, Retried } from './index';
import type { StoryOverlay } from './overlays';
import type { Named, NamedOrMe, UserSummary } from './user';

export interface StoryRingStatus {
  has_story: boolean;
  seen: boolean;
}

export interface StoryItem {
  /** In a highlight, the id of the highlight's item. */
  id: string;
  kind: 'image' | 'video' | 'audio';
  media_id: string;
  /** Key of the gradient behind an audio story. */
  background: string | null;
  overlays: StoryOverlay[] | null;
  caption: string;
  created_at: number;
  likes: number;
  liked: boolean;
  comments_off: boolean;
  /** Covered as sensitive until tapped. */
  blurred: boolean;
  /** Only for its author: the id that their phone gave it. */
  client_id?: string;
  /** Only in highlights: the story it was added from, "" once that is deleted. */
  story_id?: string;
}

/** One author's live stories, in playing order. */
export interface StoryGroup {
  author: UserSummary;
  items: StoryItem[];
  seen: boolean;
}

export interface StoryActivity {
  views: number;
  likes: number;
  viewers: StoryActivityEntry[];
  likers: StoryActivityEntry[];
}

export interface StoryActivityEntry extends UserSummary {
  liked: boolean;
}

/** A highlight's picture: an upload of its own, or what one of its stories shows. */
export interface HighlightPicture {
  /** Null when there is none, and when it alone would show more than the story does. */
  cover_media_id: string | null;
  /** The story that is drawn in its place. */
  cover?: CoverStory | null;
}

export interface CoverStory extends Pick<StoryItem, 'kind' | 'overlays'> {
  /** A photo, also of a video. */
  media_id: string;
}

/** Stories kept on a profile, as the profile lists them. */
export interface Highlight extends HighlightPicture {
  id: string;
  name: string;
  count: number;
}

export interface HighlightDetail extends HighlightPicture {
  name: string;
  owner: UserSummary;
  items: StoryItem[];
  is_mine: boolean;
}

/** The last item gone takes the highlight with it. */
export type HighlightAfterRemoval =
  { deleted: true } | ({ deleted: false; items: StoryItem[] } & HighlightPicture);

export interface StoryCalls {
  '/stories/tray': { body: object; reply: { groups: StoryGroup[] } };
  '/stories/ring_status': {
    body: { user_ids: string[] };
    /** By user id. */
    reply: { status: Record<string, StoryRingStatus> };
  };
  '/stories/of_user': { body: Named; reply: { group: StoryGroup | null } };
  '/stories/create': {
    body: Retried & {
      media_id: string;
      kind: StoryItem['kind'];
      caption: string;
      overlays: StoryOverlay[] | null;
      background: string | null;
    };
    reply: Nothing;
  };
  '/stories/delete': { body: { story_id: string }; reply: Nothing };
  '/stories/view': { body: { story_id: string }; reply: Nothing };
  '/stories/like': { body: { story_id: string; on: boolean }; reply: Nothing };
  '/stories/activity': { body: { story_id: string }; reply: StoryActivity };
  '/stories/comments_toggle': {
    body: { story_id: string; off: boolean };
    reply: { comments_off: boolean };
  };
  '/stories/comments': { body: { story_id: string }; reply: { comments: PostComment[] } };
  '/stories/comment': {
    body: Retried & { story_id: string; text: string; parent_id: string | null };
    reply: PostComment;
  };
  '/stories/comment/delete': { body: { comment_id: string }; reply: Nothing };
  /** Hides the caller's stories from somebody. */
  '/stories/hide': { body: Named & { on: boolean }; reply: Nothing };
  '/stories/hidden': { body: object; reply: { users: UserSummary[] } };

  /** null: the caller's own. */
  '/highlights': { body: NamedOrMe; reply: { highlights: Highlight[] } };
  '/highlights/get': { body: { highlight_id: string }; reply: HighlightDetail };
  /** A known `client_id` is answered with its highlight, whatever that is called by now. */
  '/highlights/create': {
    body: Retried & { name: string; story_id: string };
    reply: { highlight_id: string };
  };
  '/highlights/add': { body: { highlight_id: string; story_id: string }; reply: Nothing };
  '/highlights/remove-item': {
    body: { highlight_id: string; item_id: string };
    reply: HighlightAfterRemoval;
  };
  '/highlights/edit': {
    body: { highlight_id: string; name?: string; cover_media_id?: string };
    reply: Nothing;
  };
  '/highlights/delete': { body: { highlight_id: string }; reply: Nothing };
}
