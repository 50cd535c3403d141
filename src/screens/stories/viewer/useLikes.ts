import { useEffect, useRef, useState } from 'react';
import type { StoryItem } from '#/contract/stories';
import { insist } from '#/lib/insist';
import { onStoryActivityEvent } from '#/lib/stories/storyBuses';
import { social } from '#/social';

export interface StoryLikes {
  likes: number;
  liked: boolean;
}

interface Options {
  item: StoryItem;
  token: string;
  /** The user's own story: its likes are counted while it is on show. */
  isFollowed: boolean;
}

export const switched = ({ likes, liked }: StoryLikes): StoryLikes => ({
  likes: Math.max(0, likes + (liked ? -1 : 1)),
  liked: !liked,
});

/** The likes of the stories on show: as their records have them, with what has changed since. */
export function useLikes({ item, token, isFollowed }: Options) {
  const [changed, setChanged] = useState<ReadonlyMap<string, StoryLikes>>(new Map());
  /** One like goes out after the other: the server ends up with the last one. */
  const sent = useRef<Promise<unknown>>(Promise.resolve());
  const { id } = item;
  const likes = changed.get(id) ?? { likes: item.likes ?? 0, liked: item.liked };

  useEffect(() => {
    if (!isFollowed || !token) return;
    const count = () =>
      social.storyActivity(token, id).then(
        (activity) =>
          setChanged((held) =>
            new Map(held).set(id, { liked: held.get(id)?.liked ?? false, likes: activity.likes ?? 0 }),
          ),
        () => undefined,
      );
    // The record may be from before the latest likes.
    void count();
    return onStoryActivityEvent(count);
  }, [id, isFollowed, token]);

  function toggle() {
    const next = switched(likes);
    const set = (to: StoryLikes) => setChanged((held) => new Map(held).set(id, to));
    set(next);
    const send = () => insist(() => social.storyLike(token, id, next.liked));
    sent.current = sent.current.then(send).catch(() => {
      // Only this change is turned back, and only where no later one has done so.
      setChanged((held) => {
        const now = held.get(id);
        return now && now.liked === next.liked ? new Map(held).set(id, switched(now)) : held;
      });
    });
  }
  return { ...likes, toggle };
}
