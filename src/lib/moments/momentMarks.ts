import type { MomentPost } from '#/contract/moments';
import { social } from '#/social';
import { marksOf, setMark, usePostMarks } from '../posts/marks';
import { notifyPostStats } from '../posts/postEvents';

/** Likes and saves change at once, wherever the Moment is on show. */
export function useMomentActions(post: MomentPost, token: string) {
  const { id } = post;
  return {
    ...usePostMarks(post),
    like: (on: boolean) => likeMoment(post, token, on),
    save: (on: boolean) => setMark(post, 'saved', on, (wanted) => social.saveVisualPost(token, id, wanted)),
    setComments: (comments: number) => notifyPostStats([{ id, kind: 'moment', comments }]),
    addShares: (more: number) =>
      notifyPostStats([{ id, kind: 'moment', shares: marksOf(post).shares + more }]),
  };
}

function likeMoment(post: MomentPost, token: string, on: boolean): void {
  setMark(post, 'liked', on, (wanted) => social.likeVisualPost(token, post.id, wanted));
}
