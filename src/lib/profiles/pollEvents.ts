import { askedNow } from '../asked';
import { noteFollowing } from '../followStore';
import type { PollHandlers } from '../pollHandlers';
import { blockEnded, blockHolds } from './block';

export const profileEvents: PollHandlers = {
  tie({ user_id, following, blocked }, { asked = askedNow() }) {
    if (following !== undefined) noteFollowing([[user_id, following]], asked);
    if (blocked !== undefined) (blocked ? blockHolds : blockEnded)(user_id, asked);
  },
};
