import type { CommentKind, CommentTranscript, PostComment } from '#/contract/comments';
import { social } from '#/social';

export interface CommentExtras {
  /** Media id of an uploaded voice note. */
  audio_ref: string | null;
  duration_s: number;
  /** The same at every try. */
  client_id: string;
}

/** What every kind of comments has. */
export interface CommentCalls {
  list: (token: string, postId: string) => Promise<{ comments?: PostComment[] }>;
  add: (
    token: string,
    postId: string,
    text: string,
    parentId: string | null,
    extras: CommentExtras,
  ) => Promise<PostComment>;
  remove: (token: string, commentId: string) => Promise<unknown>;
  like?: (token: string, commentId: string, on: boolean) => Promise<unknown>;
}

/** What is different from one kind of post to another. Screens hold one that never changes. */
export interface CommentsApi extends CommentCalls {
  /** "comment_voice" when absent. */
  kind?: CommentKind;
  transcribe: (token: string, commentId: string) => Promise<CommentTranscript>;
  like: (token: string, commentId: string, on: boolean) => Promise<unknown>;
}

export const VOICE_COMMENTS: CommentsApi = {
  kind: 'comment_voice',
  list: social.postComments,
  add: social.postComment,
  transcribe: social.postCommentTranscribe,
  like: social.postCommentLike,
  remove: social.postCommentDelete,
};

export const MOMENT_COMMENTS: CommentsApi = {
  kind: 'comment_moment',
  list: social.visualComments,
  add: social.visualComment,
  transcribe: social.visualCommentTranscribe,
  like: social.visualCommentLike,
  remove: social.visualCommentDelete,
};

/** Stories are only written about. */
export const STORY_COMMENTS: CommentCalls = {
  list: social.storyComments,
  add: social.storyComment,
  remove: social.storyCommentDelete,
};
