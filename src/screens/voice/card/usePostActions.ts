import { useCallback } from 'react';
import type { PostView } from '#/api/postView';
import type { PostStats } from '#/contract/events';
import type { FeedAction } from '#/contract/voice';
import { tryFollowing, useFollowing } from '#/lib/followStore';
import { useOnPostStats } from '#/lib/posts/postEvents';
import { useStore } from '#/lib/store';
import { showToast } from '#/lib/toastBus';
import { social } from '#/social';
import { type PostMarks, usePostMarks } from './postMarks';
import type { FeedTracker } from '#/lib/posts/feedTracker';

/** Likes, reposts, saves and follows change at once. A request that fails takes back only what it stood for. */
export function usePostActions(
  post: PostView,
  token: string | null | undefined,
  tracker?: FeedTracker | null,
) {
  const { id, handle } = post;
  const marks = usePostMarks(post);
  const { others, ...shown } = useStore(marks);
  const following = useFollowing(handle, post.following);
  const change = (changes: Partial<PostMarks>) => marks.set((held) => ({ ...held, ...changes }));
  const moveReposts = (by: number) =>
    marks.set((held) => ({ ...held, reposts: Math.max(0, held.reposts + by) }));
  const report = (action: FeedAction) => tracker?.act(id, action);

  useOnPostStats(
    useCallback(
      (stats: PostStats) => {
        if (stats.id !== id || stats.kind) return;
        marks.set((held) => ({
          ...held,
          others: typeof stats.likes === 'number' ? stats.likes - (held.liked ? 1 : 0) : held.others,
          reposts: stats.reposts ?? held.reposts,
          comments: stats.comments ?? held.comments,
          shares: stats.shares ?? held.shares,
          views: stats.views ?? held.views,
        }));
      },
      [id, marks],
    ),
  );

  function toggleLike() {
    const liked = !marks.get().liked;
    change({ liked });
    if (liked) report('like');
    if (token) social.like(token, id, liked).catch(() => change({ liked: !liked }));
  }

  function toggleSave() {
    const saved = !marks.get().saved;
    change({ saved });
    showToast(saved ? 'Saved' : 'Removed from saved');
    if (saved) report('save');
    if (token) social.postSave(token, id, saved).catch(() => change({ saved: !saved }));
  }

  function toggleRepost() {
    const reposted = !marks.get().reposted;
    const step = reposted ? 1 : -1;
    change({ reposted });
    moveReposts(step);
    showToast(reposted ? 'Reposted to your profile' : 'Removed from your profile');
    if (reposted) report('repost');
    if (!token) return;
    social.repost(token, id, reposted).then(
      ({ reposts }) => typeof reposts === 'number' && change({ reposts }),
      () => {
        change({ reposted: !reposted });
        moveReposts(-step);
      },
    );
  }

  function follow() {
    const takeBack = tryFollowing(handle, true);
    report('follow');
    if (token) social.follow(token, handle, true).catch(takeBack);
  }

  return {
    ...shown,
    likes: Math.max(0, others + (shown.liked ? 1 : 0)),
    following,
    toggleLike,
    toggleSave,
    toggleRepost,
    follow,
    setComments: (comments: number) => change({ comments }),
    addShares: (more: number) => marks.set((held) => ({ ...held, shares: held.shares + more })),
  };
}
