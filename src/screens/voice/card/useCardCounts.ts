import { useCallback, useState } from 'react';
import type { PostView } from '#/api/postView';
import type { PostStats } from '#/contract/events';
import { useOnPostStats } from '#/lib/postEvents';

export type CardCounts = ReturnType<typeof useCardCounts>;

/** The counts that others change, as the server tells of them. */
export function useCardCounts({ id, ...post }: PostView) {
  const [counts, setCounts] = useState({
    comments: post.comments,
    shares: post.shares,
    views: post.views,
  });
  useOnPostStats(
    useCallback(
      ({ kind, id: changed, comments, shares, views }: PostStats) => {
        if (changed !== id || kind) return;
        setCounts((held) => ({
          comments: comments ?? held.comments,
          shares: shares ?? held.shares,
          views: views ?? held.views,
        }));
      },
      [id],
    ),
  );
  return {
    ...counts,
    setComments: (comments: number) => setCounts((held) => ({ ...held, comments })),
    addShares: (more: number) => setCounts((held) => ({ ...held, shares: held.shares + more })),
  };
}
