import { askedNow } from '../asked';
import { noteFollowing } from '../followStore';
import type { PollHandlers } from '../pollHandlers';
import { blockEnded, blockHolds } from './block';

export const profileEvents: PollHandlers = {
  tie({ user_id, following, blocked }) {
    if (following !== undefined) noteFollowing([[user_id, following]], askedNow());
    if (blocked !== undefined) (blocked ? blockHolds : blockEnded)(user_id, askedNow());
  },
};
