import type { MomentPost } from '#/contract/moments';
import { social } from '#/social';
import { marksOf, setCounts, setMark, usePostMarks } from '../posts/marks';

/** Likes and saves change at once, wherever the Moment is on show. */
export function useMomentActions(post: MomentPost, token: string) {
  const { id } = post;
  return {
    ...usePostMarks(post),
    like: (on: boolean) => likeMoment(post, token, on),
    save: (on: boolean) => setMark(post, 'saved', on, (wanted) => social.saveVisualPost(token, id, wanted)),
    setComments: (comments: number) => setCounts(post, { comments }),
    addShares: (more: number) => setCounts(post, { shares: marksOf(post).shares + more }),
  };
}

function likeMoment(post: MomentPost, token: string, on: boolean): void {
  setMark(post, 'liked', on, (wanted) => social.likeVisualPost(token, post.id, wanted));
}
