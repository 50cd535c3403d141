import { authorView, type PostView } from '#/api/postView';
import type { UserSummary } from '#/contract/user';
import type { Person } from '../person';
import { withNews } from '../withNews';
import type { MarkedPost } from './marks';

export function authorOf(post: PostView): Person {
  return {
    username: post.handle,
    user_id: post.authorId ?? undefined,
    name: post.authorName,
    avatar_kind: post.authorAvatarKind,
    avatar_ref: post.authorAvatarRef,
    ring: post.authorRing,
  };
}

/** The post with what its author looks like by now; the very same one when it shows nothing else. */
export function withNewLook<Post extends MarkedPost>(post: Post, person: UserSummary): Post {
  if (post.authorId === person.user_id) {
    const { people, ...look } = authorView(person);
    return withNews<object>(post, look) === post ? post : { ...post, ...look, people };
  }
  if (post.author?.user_id !== person.user_id) return post;
  const look = { author: withNews(post.author, person), handle: person.username };
  return withNews<object>(post, look) as Post;
}

/** The very same list when none of them is by that person: each post would be drawn again. */
export function withNewLooks<Post extends MarkedPost>(posts: Post[], person: UserSummary): Post[] {
  const next = posts.map((post) => withNewLook(post, person));
  return next.some((post, at) => post !== posts[at]) ? next : posts;
}
