import type { PostView } from '#/api/postView';
import type { MomentPost } from '#/contract/moments';
import type { UserSummary } from '#/contract/user';
import { askedNow } from '#/lib/asked';
import type { Peer } from '#/lib/chat/convo';
import { withNewLooks } from '#/lib/posts/authors';
import { notePosts } from '#/lib/posts/marks';
import { onPostDeleted, onPostReturned } from '#/lib/posts/postEvents';
import { UNREACHED } from '#/lib/unreached';
import { social, toPostView } from '#/social';

export type ProfileTab = 'posts' | 'moments' | 'reposts';

/** What the tabs of a profile show; null: not loaded yet, `UNREACHED`: it failed. */
export interface TabLists {
  posts: PostView[] | null;
  moments: MomentPost[] | null;
  reposts: PostView[] | null;
}

/** When each post was taken out, by id. */
const gone = new Map<string, number>();
onPostDeleted((id) => gone.set(id, askedNow()));
onPostReturned((id) => gone.delete(id));

/** A list that was asked for before a post was deleted still has it. */
export function stillThere<Post extends { id: string }>(posts: Post[], asked: number): Post[] {
  return posts.filter(({ id }) => (gone.get(id) ?? 0) <= asked);
}

/** Null when it can't be had now. */
export async function fetchTab(
  token: string,
  person: Peer,
  tab: 'moments' | 'reposts',
): Promise<Partial<TabLists> | null> {
  const asked = askedNow();
  if (tab === 'moments') {
    const reply = await social.visualUser(token, person).catch(() => null);
    const moments = notePosts(stillThere(reply?.posts ?? [], asked), asked);
    return reply && { moments };
  }
  const reply = await social.userReposts(token, person).catch(() => null);
  const reposts = notePosts(stillThere(reply?.posts ?? [], asked).map(toPostView), asked);
  return reply && { reposts };
}

/** Those beside the posts, which come with the page itself. */
export function missedTabs(lists: TabLists): ('moments' | 'reposts')[] {
  return (['moments', 'reposts'] as const).filter((tab) => lists[tab] === UNREACHED);
}

export function withoutPost({ posts, moments, reposts }: TabLists, id: string): Partial<TabLists> {
  // The very same list when the post isn't in it: posts go on every screen, and each would be drawn again.
  const others = <Post extends { id: string }>(list: Post[] | null) =>
    list?.some((post) => post.id === id) ? list.filter((post) => post.id !== id) : list;
  return { posts: others(posts), moments: others(moments), reposts: others(reposts) };
}

/** With what somebody looks like by now, wherever they are the author. */
export function withPerson({ posts, moments, reposts }: TabLists, person: UserSummary): Partial<TabLists> {
  return {
    posts: posts && withNewLooks(posts, person),
    moments: moments && withNewLooks(moments, person),
    reposts: reposts && withNewLooks(reposts, person),
  };
}

/** The very same record when nothing is new: pages ask every few seconds, and would be drawn again each time. */
export function withNews<T extends object>(held: T, changes: Partial<T>): T {
  const isNew = (Object.keys(changes) as (keyof T)[]).some((key) => !Object.is(changes[key], held[key]));
  return isNew ? { ...held, ...changes } : held;
}
