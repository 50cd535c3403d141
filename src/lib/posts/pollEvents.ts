import type { PollHandlers } from '../pollHandlers';
import { notifyPostDeleted, notifyPostStats } from './postEvents';

export const postEvents: PollHandlers = {
  post_removed: ({ id }) => notifyPostDeleted(id),
  post_stats: ({ items }) => notifyPostStats(items),
};
