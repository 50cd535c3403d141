import type { PostView } from '#/api/postView';
import type { MomentPost } from '#/contract/moments';
import { askedNow } from '#/lib/asked';
import { notePosts } from '#/lib/posts/marks';
import { social, toPostView } from '#/social';

export type ProfileTab = 'posts' | 'moments' | 'reposts';

/** What the tabs of a profile show; null: not loaded. */
export interface TabLists {
  posts: PostView[] | null;
  moments: MomentPost[] | null;
  reposts: PostView[] | null;
}

/** Null when it can't be had now. */
export async function fetchTab(
  token: string,
  username: string,
  tab: 'moments' | 'reposts',
): Promise<Partial<TabLists> | null> {
  const asked = askedNow();
  if (tab === 'moments') {
    const reply = await social.visualUser(token, username).catch(() => null);
    const moments = reply?.posts ?? [];
    notePosts(moments, asked);
    return reply && { moments };
  }
  const reply = await social.userReposts(token, username).catch(() => null);
  const reposts = (reply?.posts ?? []).map(toPostView);
  notePosts(reposts, asked);
  return reply && { reposts };
}

export function withoutPost({ posts, reposts }: TabLists, id: string): Partial<TabLists> {
  const others = (list: PostView[] | null) => list?.filter((post) => post.id !== id) ?? null;
  return { posts: others(posts), reposts: others(reposts) };
}

/** The very same record when nothing is new: pages ask every few seconds, and would be drawn again each time. */
export function withNews<T extends object>(held: T, changes: Partial<T>): T {
  const isNew = (Object.keys(changes) as (keyof T)[]).some((key) => !Object.is(changes[key], held[key]));
  return isNew ? { ...held, ...changes } : held;
}
