import { authorView } from '#/api/postView';
import type { UserSummary } from '#/contract/user';
import type { MarkedPost } from './marks';

/** The post with what its author looks like by now; the very same one when it is by somebody else. */
export function withNewLook<Post extends MarkedPost>(post: Post, person: UserSummary): Post {
  if (post.authorId === person.user_id) return { ...post, ...authorView(person) };
  if (post.author?.user_id !== person.user_id) return post;
  return { ...post, author: person, handle: person.username };
}
