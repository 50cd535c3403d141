import { askedNow } from '../asked';
import { renameFollowed } from '../followStore';
import { tellNewLook } from '../newLooks';
import type { PollHandlers } from '../pollHandlers';
import { allowPostsOf, renameAuthor } from './marks';
import { notifyPostDeleted, notifyPostReturned, notifyPostStats } from './postEvents';

export const postEvents: PollHandlers = {
  post_removed: ({ id }) => notifyPostDeleted(id),
  post_returned: ({ id }) => notifyPostReturned(id),
  // Whoever was left, and lets the user in again.
  notify: (event) => {
    if (event.actor && event.kind === 'follow_accept') allowPostsOf(event.actor.username, askedNow());
  },
  person({ user, was }) {
    if (was !== undefined) {
      renameFollowed(was, user.username);
      renameAuthor(was, user.username);
    }
    tellNewLook(user, was);
  },
  post_stats: ({ items }) => notifyPostStats(items),
};
