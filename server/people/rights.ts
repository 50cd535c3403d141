/** Neither of the two has blocked the other. Both are given as a column or a parameter. */
export function unblocked(one: string, other: string): string {
  return `NOT EXISTS (SELECT 1 FROM blocks WHERE blocker_id = ${one} AND blocked_id = ${other})
    AND NOT EXISTS (SELECT 1 FROM blocks WHERE blocker_id = ${other} AND blocked_id = ${one})`;
}

/** What `people.canSee` asks of others, for lists: the author stands in `authors`, the viewer is :me. */
export const OPEN_AUTHOR = `authors.suspended_reason IS NULL
    AND (authors.is_private = 0
      OR EXISTS (SELECT 1 FROM follows WHERE follower_id = :me AND followed_id = authors.id))
    AND ${unblocked(':me', 'authors.id')}`;
