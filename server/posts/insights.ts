import * as check from '../check';
import type { Core, Family } from '../core';
import { refuse } from '../refusal';
import { analyticsOf } from './analytics';
import type { PostKind } from './stats';

/** How a post is doing, for its author alone. */
export const analytics: Family = {
  routes(core) {
    core.route('/posts/analytics', ({ me, body }) => recordFor(core, me.id, 'voice', body.post_id));
    core.route('/visual/analytics', ({ me, body }) => recordFor(core, me.id, 'moment', body.post_id));
  },
};

function recordFor(core: Core, me: string, kind: PostKind, value: unknown) {
  const id = check.id(value, 'The post');
  const post = core.content.of(kind)?.find(id);
  if (post && post.author_id !== me) refuse(403, 'You can only see analytics of your own posts');
  return (post && analyticsOf(core, me, kind, id)) ?? refuse(404, "That post isn't there any more");
}
