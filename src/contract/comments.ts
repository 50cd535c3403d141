import type { Nothing, Retried } from './index';
import type { UserSummary } from './user';

export type CommentKind = 'comment_voice' | 'comment_moment' | 'comment_story';

/** A written or spoken comment on a voice post, Moment or story. */
export interface PostComment {
  id: string;
  /** The top-level comment that this one answers. */
  parent_id: string | null;
  text: string;
  created_at: number;
  author: UserSummary;
  likes: number;
  liked: boolean;
  mine: boolean;
  can_delete: boolean;
  /** Only for its author: the id that their phone gave it. */
  client_id?: string;
  /** Only on spoken comments. */
  media_id?: string;
  duration_s: number;
  auto_caption?: string;
  auto_caption_lang?: string;
  /** English, for a transcript in another language. */
  auto_caption_translated?: string;
}

export type CommentTranscript = Pick<
  PostComment,
  'auto_caption' | 'auto_caption_lang' | 'auto_caption_translated'
>;

/** One flat list, replies included. */
type ListComments = { body: { post_id: string }; reply: { comments: PostComment[] } };
type AddComment = {
  body: Retried & {
    post_id: string;
    text: string;
    parent_id: string | null;
    audio_ref: string | null;
    duration_s: number;
  };
  reply: PostComment;
};
type TranscribeComment = { body: { comment_id: string }; reply: CommentTranscript };
type DeleteComment = { body: { comment_id: string }; reply: Nothing };
type LikeComment = { body: { comment_id: string; on: boolean }; reply: Nothing };

export interface CommentCalls {
  '/posts/comments': ListComments;
  '/posts/comment': AddComment;
  '/posts/comment/transcribe': TranscribeComment;
  '/posts/comment/delete': DeleteComment;
  '/posts/comment/like': LikeComment;

  '/visual/comments': ListComments;
  '/visual/comment': AddComment;
  '/visual/comment/transcribe': TranscribeComment;
  '/visual/comment/delete': DeleteComment;
  '/visual/comment/like': LikeComment;
}
