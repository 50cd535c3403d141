import { askedNow } from '../asked';
import { tellNewLook } from '../newLooks';
import type { PollHandlers } from '../pollHandlers';
import { allowPostsOf, takeMarks } from './marks';
import { notifyPostDeleted, notifyPostReturned, notifyPostStats } from './postEvents';

export const postEvents: PollHandlers = {
  post_removed: ({ id }) => notifyPostDeleted(id),
  post_returned: ({ id }) => notifyPostReturned(id),
  // Somebody private accepts the user as a follower, perhaps once more: their posts may be shown again.
  notify: (event) => {
    if (event.actor && event.kind === 'follow_accept') allowPostsOf(event.actor.user_id, askedNow());
  },
  person: ({ user }) => tellNewLook(user),
  post_mark: ({ id, liked, saved, reposted }) => takeMarks(id, { liked, saved, reposted }),
  post_stats: ({ items }) => notifyPostStats(items),
};
