import type { UserSummary } from '#/contract/user';
import type { CaptionWord, VoicePostRecord } from '#/contract/voice';

/** A voice post as every screen draws it: no field is ever missing. */
export interface PostView {
  id: string;
  handle: string;
  authorName: string;
  authorId: string | null;
  authorAvatarKind: 'photo' | 'builtin' | null;
  authorAvatarRef: string | null;
  authorRing: string | null;
  people: string[];
  caption: string;
  topic: string;
  mediaId: string;
  durationSec: number;
  likes: number;
  liked: boolean;
  following: boolean;
  mine: boolean;
  /** As it was when the post was read: it stands still while the post is on show. */
  minutesAgo: number;
  /** Unix seconds. Posts that an older app has kept lack it. */
  createdAt?: number;
  comments: number;
  shares: number;
  views: number;
  reposts: number;
  saved: boolean;
  reposted: boolean;
  blurred: boolean;
  followersOnly: boolean;
  autoCaption: string;
  autoCaptionLang: string;
  autoCaptionTranslated: string;
  autoCaptionWords: CaptionWord[];
  autoCaptionTranslatedWords: CaptionWord[];
}

export function toPostView(post: VoicePostRecord): PostView {
  return {
    id: post.id,
    ...authorView(post.author),
    caption: post.caption,
    topic: post.topic,
    mediaId: post.media_id,
    durationSec: post.duration_s,
    likes: post.likes,
    liked: post.liked,
    following: post.following,
    mine: post.mine,
    minutesAgo: minutesSince(post.created_at),
    createdAt: post.created_at,
    comments: post.comments ?? 0,
    shares: post.shares ?? 0,
    views: post.views ?? 0,
    reposts: post.reposts ?? 0,
    saved: post.saved ?? false,
    reposted: post.reposted ?? false,
    blurred: post.blurred ?? false,
    followersOnly: post.followers_only ?? false,
    autoCaption: post.auto_caption ?? '',
    autoCaptionLang: post.auto_caption_lang ?? '',
    autoCaptionTranslated: post.auto_caption_translated ?? '',
    autoCaptionWords: post.auto_caption_words ?? [],
    autoCaptionTranslatedWords: post.auto_caption_translated_words ?? [],
  };
}

/** What a post shows of who made it. */
export function authorView(author: UserSummary) {
  return {
    handle: author.username,
    authorName: author.name,
    authorId: author.user_id || null,
    authorAvatarKind: author.avatar_kind || null,
    authorAvatarRef: author.avatar_ref || null,
    authorRing: author.ring || null,
    people: [author.name],
  };
}

/** The phone's clock may run behind the server's. */
export function minutesSince(unixSeconds: number): number {
  const seconds = Math.round(Date.now() / 1000 - unixSeconds);
  return Math.max(0, Math.trunc(seconds / 60));
}
