import { useEffect, useState } from 'react';
import type { PostView } from '#/api/postView';
import { createStore, type Store } from '#/lib/store';

export interface PostMarks extends Pick<
  PostView,
  'liked' | 'saved' | 'reposted' | 'reposts' | 'comments' | 'shares' | 'views'
> {
  /** Likes without the user's own. */
  others: number;
}

const kept = new WeakMap<PostView, Store<PostMarks>>();

/**
 * What happened to a post since it was loaded. Lists take rows apart that are far from the screen and build them
 * again from the same record, so this outlives the row. A fresher record doesn't change a row that stands.
 */
export function usePostMarks(post: PostView): Store<PostMarks> {
  const [marks] = useState(() => kept.get(post) ?? createStore(marksOf(post)));
  useEffect(() => void kept.set(post, marks), [post, marks]);
  return marks;
}

function marksOf({ likes, liked, saved, reposted, reposts, comments, shares, views }: PostView): PostMarks {
  return { others: likes - (liked ? 1 : 0), liked, saved, reposted, reposts, comments, shares, views };
}
