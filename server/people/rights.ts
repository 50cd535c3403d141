/** Neither of the two has blocked the other. Both are given as a column or a parameter. */
export function unblocked(one: string, other: string): string {
  return `NOT EXISTS (SELECT 1 FROM blocks WHERE blocker_id = ${one} AND blocked_id = ${other})
    AND NOT EXISTS (SELECT 1 FROM blocks WHERE blocker_id = ${other} AND blocked_id = ${one})`;
}

/**
 * People whose comments :me doesn't get: blocked on either side, or suspended. The database finds them once a query.
 */
const UNHEARD = `(SELECT blocked_id FROM blocks WHERE blocker_id = :me
    UNION ALL SELECT blocker_id FROM blocks WHERE blocked_id = :me
    UNION ALL SELECT id FROM accounts WHERE suspended_reason IS NOT NULL)`;

/**
 * How many comments :me finds under a post; `kind` and `post` are SQL. Replies to comments that :me doesn't find don't
 * count either.
 */
export const commentCount = (kind: string, post: string) => `(SELECT count(*) FROM comments
    WHERE comments.kind = ${kind} AND comments.post_id = ${post} AND comments.author_id NOT IN ${UNHEARD}
      AND (comments.parent_id IS NULL
        OR (SELECT author_id FROM comments AS answered WHERE id = comments.parent_id) NOT IN ${UNHEARD}))`;

/** `people.canSee` as SQL, for lists whose authors are joined as `authors`. */
export const openTo = (viewer: string) => `authors.suspended_reason IS NULL
    AND (authors.is_private = 0
      OR EXISTS (SELECT 1 FROM follows WHERE follower_id = ${viewer} AND followed_id = authors.id))
    AND ${unblocked(viewer, 'authors.id')}`;

export const OPEN_AUTHOR = openTo(':me');
