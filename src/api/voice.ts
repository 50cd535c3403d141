import type { Body, Cursor, Retried } from '#/contract';
import type { Named } from '#/contract/user';
import type { FeedEvent } from '#/contract/voice';
import type { NewComment } from './moments';
import { namedOrMe } from './named';
import { post } from './request';

/** Voice posts, their comments, and feeds made from topics. */
export const voice = {
  feed: (
    token: string,
    scope: Body<'/feed'>['scope'] = 'home',
    before: Cursor | null = null,
    exclude: string[] | null = null,
    paged = false,
    limit?: number,
    requeue = false,
  ) =>
    post('/feed', {
      token,
      scope,
      before,
      exclude,
      paged,
      limit: limit || undefined,
      requeue: requeue || undefined,
    }),
  /** null: the caller's own. */
  userPosts: (token: string, whom: Named | null = null, before: Cursor | null = null, limit?: number) =>
    post('/posts/user', { token, ...namedOrMe(whom), before, limit }),
  createPost: (
    token: string,
    {
      caption,
      topic = '',
      duration_s = 0,
      audio_ref = null,
      client_id,
    }: { caption: string; topic?: string; duration_s?: number; audio_ref?: string | null } & Retried,
  ) => post('/posts/create', { token, caption, topic, duration_s, audio_ref, client_id }),
  deletePost: (token: string, post_id: string) => post('/posts/delete', { token, post_id }),
  /** Takes back a Moment, a story or a comment, too. */
  takeBack: (token: string, client_id: string) => post('/posts/take_back', { token, client_id }),
  postSent: (token: string, client_id: string) => post('/posts/sent', { token, client_id }),
  like: (token: string, post_id: string, on: boolean) => post('/like', { token, post_id, on }),
  postSave: (token: string, post_id: string, on: boolean) => post('/posts/save', { token, post_id, on }),
  savedPosts: (token: string, before: Cursor | null = null, limit?: number) =>
    post('/posts/saved', { token, before, limit }),
  repost: (token: string, post_id: string, on: boolean) => post('/posts/repost', { token, post_id, on }),
  userReposts: (token: string, whom: Named | null = null, before: Cursor | null = null, limit?: number) =>
    post('/posts/reposts', { token, ...namedOrMe(whom), before, limit }),
  postGet: (token: string, post_id: string) => post('/posts/get', { token, post_id }),
  postView: (token: string, post_id: string) => post('/posts/view', { token, post_id }),
  postShare: (token: string, post_id: string) => post('/posts/share', { token, post_id }),
  postFeedback: (token: string, post_id: string, interested: boolean) =>
    post('/posts/feedback', { token, post_id, interested }),
  postAnalytics: (token: string, post_id: string) => post('/posts/analytics', { token, post_id }),
  feedEvents: (
    token: string,
    events: FeedEvent[],
    sid: string | null = null,
    feed_id: string | null = null,
    source: string | null = null,
  ) => post('/feed/events', { token, events, sid, feed_id, source: source || undefined }),

  postComments: (token: string, post_id: string) => post('/posts/comments', { token, post_id }),
  postComment: (
    token: string,
    post_id: string,
    text: string,
    parent_id: string | null = null,
    { audio_ref = null, duration_s = 0, client_id }: NewComment = {},
  ) => post('/posts/comment', { token, post_id, text, parent_id, audio_ref, duration_s, client_id }),
  postCommentTranscribe: (token: string, comment_id: string) =>
    post('/posts/comment/transcribe', { token, comment_id }),
  postCommentDelete: (token: string, comment_id: string) =>
    post('/posts/comment/delete', { token, comment_id }),
  postCommentLike: (token: string, comment_id: string, on: boolean) =>
    post('/posts/comment/like', { token, comment_id, on }),

  myFeeds: (token: string) => post('/feeds/list', { token }),
  feedGenres: (token: string) => post('/feeds/genres', { token }),
  createFeed: (token: string, name: string, genres: string[]) =>
    post('/feeds/create', { token, name, genres }),
  updateFeed: (token: string, feed_id: string, changes: { name: string; genres?: string[] }) =>
    post('/feeds/update', { ...changes, token, feed_id }),
  deleteFeed: (token: string, feed_id: string) => post('/feeds/delete', { token, feed_id }),
  feedPosts: (token: string, feed_id: string, exclude: string[] | null = null, limit?: number) =>
    post('/feeds/posts', { token, feed_id, exclude, limit: limit || undefined }),
};
