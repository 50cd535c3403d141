/*
 * Sends what concerns Moments, mostly one request for each method with the reply handed on as it
 * is. Lists are chained by cursors: the `next_before` of one page is the `before` of the next, and
 * null asks for the first. The posts of a person and the saved ones are shown as tiles, so they go
 * through `tilesFrom`, which may join several short pages into one reply.
 */
import type { Cursor, Retried } from '#/contract';
import type { MomentFeedEvent, MomentPost } from '#/contract/moments';
import type { MomentEdit } from '#/contract/overlays';
import type { Named } from '#/contract/user';
import { named } from './named';
import { post } from './request';

/**
 * `client_id` comes from `Retried`. It has no default in the methods below, so a caller that wants
 * it sent must set it.
 */
export interface NewMoment extends Retried {
  caption?: string;
  media_kind: 'image' | 'video';
  media_ref: string;
  duration_s?: number;
  tags?: string[];
  edit?: MomentEdit | null;
}

/** What a comment carries besides its text. */
export interface NewComment extends Retried {
  audio_ref?: string | null;
  duration_s?: number;
}

/** Photo and video posts, their comments, and feeds made from topics. */
export const moments = {
  createVisualPost: (
    token: string,
    { caption = '', media_kind, media_ref, duration_s = 0, tags = [], edit = null, client_id }: NewMoment,
  ) => post('/visual/create', { token, caption, media_kind, media_ref, duration_s, tags, edit, client_id }),
  // A limit of 0 and an empty `exclude` become undefined, so neither reaches the server as a
  // value.
  visualFeed: (token: string, before: Cursor | null = null, limit?: number, exclude?: string[] | null) =>
    post('/visual/feed', {
      token,
      before,
      limit: limit || undefined,
      exclude: exclude?.length ? exclude : undefined,
    }),
  visualFeedPosts: (token: string, feed_id: string, exclude: string[] | null = null, limit?: number) =>
    post('/visual/feeds/posts', { token, feed_id, exclude, limit: limit || undefined }),
  visualFeedEvents: (token: string, events: MomentFeedEvent[]) =>
    post('/visual/feed/events', { token, events }),
  visualFeedback: (token: string, post_id: string, interested: boolean) =>
    post('/visual/feedback', { token, post_id, interested }),
  // The limit is used twice: the server gets it with each request, and `tilesFrom` stops by it. As
  // a later page isn't trimmed, more can come back than asked for: with a limit of 12, pages of 10
  // and 12 give 22.
  visualUser: (token: string, whom: Named, before: Cursor | null = null, limit?: number) =>
    tilesFrom(before, limit, (place) =>
      post('/visual/user', { token, ...named(whom), before: place, limit }),
    ),
  visualTag: (token: string, tag: string, before: Cursor | null = null) =>
    post('/visual/tag', { token, tag, before }),
  visualGet: (token: string, post_id: string) => post('/visual/get', { token, post_id }),
  deleteVisualPost: (token: string, post_id: string) => post('/visual/delete', { token, post_id }),
  likeVisualPost: (token: string, post_id: string, on: boolean) =>
    post('/visual/like', { token, post_id, on }),
  saveVisualPost: (token: string, post_id: string, on: boolean) =>
    post('/visual/save', { token, post_id, on }),
  savedVisualPosts: (token: string, before: Cursor | null = null) =>
    tilesFrom(before, undefined, (place) => post('/visual/saved', { token, before: place })),
  visualShare: (token: string, post_id: string) => post('/visual/share', { token, post_id }),
  visualAnalytics: (token: string, post_id: string) => post('/visual/analytics', { token, post_id }),

  visualFeeds: (token: string) => post('/visual/feeds/list', { token }),
  createVisualFeed: (token: string, name: string, genres: string[]) =>
    post('/visual/feeds/create', { token, name, genres }),
  // The changes are spread first, so that they can't replace the token or the feed's id.
  updateVisualFeed: (token: string, feed_id: string, changes: { name: string; genres?: string[] }) =>
    post('/visual/feeds/update', { ...changes, token, feed_id }),
  deleteVisualFeed: (token: string, feed_id: string) => post('/visual/feeds/delete', { token, feed_id }),

  visualComments: (token: string, post_id: string) => post('/visual/comments', { token, post_id }),
  visualComment: (
    token: string,
    post_id: string,
    text: string,
    parent_id: string | null = null,
    { audio_ref = null, duration_s = 0, client_id }: NewComment = {},
  ) => post('/visual/comment', { token, post_id, text, parent_id, audio_ref, duration_s, client_id }),
  visualCommentTranscribe: (token: string, comment_id: string) =>
    post('/visual/comment/transcribe', { token, comment_id }),
  visualCommentDelete: (token: string, comment_id: string) =>
    post('/visual/comment/delete', { token, comment_id }),
  visualCommentLike: (token: string, comment_id: string, on: boolean) =>
    post('/visual/comment/like', { token, comment_id, on }),
};

/** Six rows of three: they fill the screen, and a list that ends on it wouldn't ask for more. */
const TILES = 18;

/** Of Moments with long drawings the server gives few at a time. */
async function tilesFrom<Page extends { posts?: MomentPost[]; next_before?: Cursor | null }>(
  before: Cursor | null,
  limit = TILES,
  ask: (before: Cursor | null) => Promise<Page>,
): Promise<Page> {
  // A failure of this first request reaches the caller, as there is nothing to show yet.
  const first = await ask(before);
  // `posts` stays the very array of the first reply until a page is added; the last line relies on
  // that.
  let [posts, page] = [first.posts ?? [], first];
  // With a limit of 30, pages of 10 and 9 make 19, which ends it at 18 or more; a limit of 6 ends
  // it at 6. An empty page that still has a cursor doesn't end it. The requests run one after
  // another because each needs the cursor of the one before.
  while (posts.length < Math.min(limit, TILES) && page.next_before) {
    const next = await ask(page.next_before).catch(() => null);
    // What is there can be shown; the rest is asked for again at its end.
    if (!next) break;
    // This must move along with `posts`: the cursor handed out has to follow the last post joined.
    // After a failed request it still points to the part that didn't come.
    page = next;
    posts = [...posts, ...(next.posts ?? [])];
  }
  // If nothing was added, the first reply goes out as it is. Otherwise the fields besides `posts`
  // are those of the last page. A first reply without `posts` also takes this second way and gets
  // an empty list.
  return posts === first.posts ? first : { ...page, posts };
}
