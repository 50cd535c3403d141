/*
 * Keeps the user's marks on a post in local state, except for follows, which go through a store by
 * handle. A toggle flips its mark at once, tells the tracker only when switched on, and sends a
 * request if there is a token; without one the change stays local. Stats events for the same post
 * correct the numbers.
 */
import { useCallback, useState } from 'react';
import type { PostView } from '#/api/postView';
import type { FeedAction } from '#/contract/voice';
import type { PostStats } from '#/contract/events';
import { setFollowingFor, useFollowing } from '#/lib/followStore';
import { useOnPostStats } from '#/lib/postEvents';
import { showToast } from '#/lib/toastBus';
import { social } from '#/social';
import type { FeedTracker } from './feedTracker';

/** Likes, reposts, saves and follows change at once. A request that fails takes back only what it stood for. */
export function usePostActions(
  post: PostView,
  token: string | null | undefined,
  tracker?: FeedTracker | null,
) {
  const { id, handle } = post;
  const [liked, setLiked] = useState(post.liked);
  // Likes without the user's own: 10 with theirs is held as 9, so toggling shows 9 or 10 without
  // touching this number.
  const [others, setOthers] = useState(post.likes - (post.liked ? 1 : 0));
  const [saved, setSaved] = useState(post.saved);
  const [reposted, setReposted] = useState(post.reposted);
  const [reposts, setReposts] = useState(post.reposts);
  const following = useFollowing(handle, post.following);
  const report = (action: FeedAction) => tracker?.act(id, action);

  useOnPostStats(
    useCallback(
      (stats: PostStats) => {
        if (stats.id !== id || stats.kind) return;
        // The user's own like is taken out again, which is why the callback must be renewed when
        // it changes.
        if (typeof stats.likes === 'number') setOthers(stats.likes - (liked ? 1 : 0));
        if (typeof stats.reposts === 'number') setReposts(stats.reposts);
      },
      [id, liked],
    ),
  );

  function toggleLike() {
    const on = !liked;
    setLiked(on);
    if (on) report('like');
    if (token) social.like(token, id, on).catch(() => setLiked(!on));
  }

  function toggleSave() {
    const on = !saved;
    setSaved(on);
    showToast(on ? 'Saved' : 'Removed from saved');
    if (on) report('save');
    if (token) social.postSave(token, id, on).catch(() => setSaved(!on));
  }

  function toggleRepost() {
    const on = !reposted;
    const step = on ? 1 : -1;
    // Works on the latest count, so undoing a failed repost keeps a number that came in meanwhile:
    // 5 becomes 6, an event says 8, the undo leaves 7.
    const move = (by: number) => setReposts((count) => Math.max(0, count + by));
    setReposted(on);
    move(step);
    showToast(on ? 'Reposted to your profile' : 'Removed from your profile');
    if (on) report('repost');
    if (!token) return;
    // A number in the reply replaces the guess; without one the guess stands.
    social.repost(token, id, on).then(
      (reply) => typeof reply.reposts === 'number' && setReposts(reply.reposts),
      () => {
        setReposted(!on);
        move(-step);
      },
    );
  }

  function follow() {
    setFollowingFor(handle, true);
    report('follow');
    if (token) social.follow(token, handle, true).catch(() => setFollowingFor(handle, false));
  }

  const likes = Math.max(0, others + (liked ? 1 : 0));
  const marks = { liked, likes, saved, reposted, reposts, following };
  return { ...marks, toggleLike, toggleSave, toggleRepost, follow };
}
