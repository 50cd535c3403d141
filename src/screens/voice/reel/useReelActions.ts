/*
 * Joins the actions of usePostActions with the counts of comments, shares and views, so that a
 * page reads both from one object. The counts start from the post, then follow stats events or the
 * two setters returned here.
 */
import { useCallback, useState } from 'react';
import type { PostView } from '#/api/postView';
import type { PostStats } from '#/contract/events';
import { useOnPostStats } from '#/lib/postEvents';
import type { FeedTracker } from '../feedTracker';
import { usePostActions } from '../usePostActions';

type Counts = Pick<PostView, 'comments' | 'shares' | 'views'>;

/** What the listener does with the post of a page, and its counts as they change. */
export function useReelActions(post: PostView, token: string, tracker?: FeedTracker) {
  const { id } = post;
  const actions = usePostActions(post, token, tracker);
  const [counts, setCounts] = useState<Counts>({
    comments: post.comments,
    shares: post.shares,
    views: post.views,
  });
  useOnPostStats(
    useCallback(
      (stats: PostStats) => {
        if (stats.id !== id) return;
        // An event may carry only some counts: a missing one keeps the held number, while 0
        // replaces it.
        setCounts((held) => ({
          comments: stats.comments ?? held.comments,
          shares: stats.shares ?? held.shares,
          views: stats.views ?? held.views,
        }));
      },
      [id],
    ),
  );
  return {
    ...actions,
    ...counts,
    setComments: (comments: number) => setCounts((held) => ({ ...held, comments })),
    // Adds to the latest count, so two calls in a row both tell.
    addShares: (more: number) => setCounts((held) => ({ ...held, shares: held.shares + more })),
  };
}

export type ReelActions = ReturnType<typeof useReelActions>;
