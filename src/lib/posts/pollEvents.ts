import { askedNow } from '../asked';
import { tellNewLook } from '../newLooks';
import type { PollHandlers } from '../pollHandlers';
import { allowPostsOf, takeMarks, takeRemoval } from './marks';
import { notifyPostReturned, notifyPostStats } from './postEvents';

export const postEvents: PollHandlers = {
  post_removed: ({ id }, { asked }) => takeRemoval(id, asked),
  post_returned: ({ id }) => notifyPostReturned(id),
  // Somebody private accepts the user as a follower, perhaps once more: their posts may be shown again.
  notify: (event) => {
    if (event.actor && event.kind === 'follow_accept') allowPostsOf(event.actor.user_id, askedNow());
  },
  person: ({ user }, { asked }) => tellNewLook(user, asked),
  post_mark: ({ id, liked, saved, reposted }, { asked }) => takeMarks(id, { liked, saved, reposted }, asked),
  post_stats: ({ items }, { asked }) => notifyPostStats(items, asked),
};
