import type { PostView } from '#/api/postView';
import type { FeedAction } from '#/contract/voice';
import { useFollowing } from '#/lib/followStore';
import { authorOf } from '#/lib/posts/authors';
import type { FeedTracker } from '#/lib/posts/feedTracker';
import { type Mark, marksOf, setCounts, setMark, usePostMarks } from '#/lib/posts/marks';
import { followPerson } from '#/lib/profiles/follow';
import { showToast } from '#/lib/toastBus';
import { social } from '#/social';

const CALLS = { liked: social.like, saved: social.postSave, reposted: social.repost };

/** Likes, reposts, saves and follows change at once, wherever the post is on show. */
export function usePostActions(
  post: PostView,
  token: string | null | undefined,
  tracker?: FeedTracker | null,
) {
  const { id } = post;
  const author = authorOf(post);
  const authorId = author.user_id ?? '';
  const marks = usePostMarks(post);
  const following = useFollowing(authorId, post.following);
  const report = (action: FeedAction) => tracker?.act(id, action);

  function toggle(mark: Mark, action: FeedAction): boolean {
    const on = !marksOf(post)[mark];
    setMark(post, mark, on, async (wanted) => (token ? CALLS[mark](token, id, wanted) : {}));
    if (on) report(action);
    return on;
  }

  return {
    ...marks,
    likes: marks.likes ?? 0,
    following,
    toggleLike: () => void toggle('liked', 'like'),
    toggleSave: () => showToast(toggle('saved', 'save') ? 'Saved' : 'Removed from saved'),
    toggleRepost: () =>
      showToast(toggle('reposted', 'repost') ? 'Reposted to your profile' : 'Removed from your profile'),
    follow() {
      void followPerson(token, { ...author, user_id: authorId }, true);
      report('follow');
    },
    setComments: (comments: number) => setCounts(post, { comments }),
    addShares: (more: number) => setCounts(post, { shares: marksOf(post).shares + more }),
  };
}
