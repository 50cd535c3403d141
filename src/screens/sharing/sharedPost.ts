import type { PostView } from '#/api/postView';
import type { MomentPost } from '#/contract/moments';
import type { StoryShareCard } from '#/contract/overlays';
import type { SharedPost } from '#/lib/chat/conversation/types';
import { cutText } from '#/shared/cutText';

/** A post on its way to somebody. */
export type Shared = { kind: 'voice'; post: PostView } | { kind: 'moment'; post: MomentPost };

const LONGEST_CAPTION = 140;

export const mediaNoun = ({ media_kind }: MomentPost) => (media_kind === 'video' ? 'video' : 'photo');
export const authorOf = ({ handle, author }: MomentPost) => handle || author.username;

/** For other apps. No address of media goes along: it would carry the sender's key. */
export function shareText(shared: Shared): string {
  if (shared.kind === 'voice') {
    const { handle, caption, id } = shared.post;
    const what = caption ? `${handle}: "${caption}"` : `a voice post from ${handle}`;
    return `Listen to ${what} on Kivo\nmorvex://post/${id}`;
  }
  const { caption, id } = shared.post;
  const author = `@${authorOf(shared.post)}`;
  const what = caption ? `${author}: "${caption}"` : `a ${mediaNoun(shared.post)} from ${author}`;
  return `Check out ${what} on Kivo\nmorvex://moment/${id}`;
}

/** A story would show a post for followers only to people whom its author hasn't let in. */
export const mayJoinStory = (shared: Shared) =>
  !(shared.kind === 'voice' ? shared.post.followersOnly : shared.post.followers_only);

export function storyCard(shared: Shared): StoryShareCard {
  const caption = cutText(shared.post.caption ?? '', LONGEST_CAPTION);
  if (shared.kind === 'voice') {
    const { id, handle, authorName, authorAvatarKind, authorAvatarRef, mediaId, durationSec } = shared.post;
    return {
      kind: 'voice',
      post_id: id,
      username: handle,
      name: authorName,
      avatar_kind: authorAvatarKind,
      avatar_ref: authorAvatarRef,
      media_id: mediaId,
      audio_id: mediaId,
      duration_s: durationSec || 0,
      caption,
    };
  }
  const { id, author, media_id, media_kind, poster_id, aspect, edit } = shared.post;
  return {
    kind: 'moment',
    post_id: id,
    username: author.username,
    name: author.name,
    avatar_kind: author.avatar_kind ?? null,
    avatar_ref: author.avatar_ref ?? null,
    media_id,
    media_kind,
    poster_id: poster_id ?? null,
    aspect: aspect ?? null,
    edit: edit ?? null,
    caption,
  };
}

/** The post as a chat draws it before the server has it. */
export function chatMessage(shared: Shared, text: string): SharedPost {
  if (shared.kind === 'moment') {
    return { kind: 'moment', post_id: shared.post.id, text, moment: shared.post };
  }
  const { id, handle, authorName, authorAvatarKind, authorAvatarRef, caption, durationSec, mediaId } =
    shared.post;
  const author = {
    username: handle,
    name: authorName,
    avatar_kind: authorAvatarKind,
    avatar_ref: authorAvatarRef,
  };
  const post = { id, author, caption: caption || '', duration_s: durationSec || 0, media_id: mediaId };
  return { kind: 'post', post_id: id, text, post: post as SharedPost['post'] };
}
