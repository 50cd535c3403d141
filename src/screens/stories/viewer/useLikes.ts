import { useEffect, useRef, useState } from 'react';
import type { StoryItem } from '#/contract/stories';
import { sendLastWish } from '#/lib/lastWish';
import { createStore, useStore } from '#/lib/store';
import { onStoryActivityEvent } from '#/lib/stories/storyBuses';
import { social } from '#/social';

interface StoryLikes {
  likes: number;
  liked: boolean;
}

interface Options {
  item: StoryItem;
  token: string;
  /** The user's own story: its likes are counted while it is on show. */
  isFollowed: boolean;
}

const switched = ({ likes, liked }: StoryLikes): StoryLikes => ({
  likes: Math.max(0, likes + (liked ? -1 : 1)),
  liked: !liked,
});

/** The likes of the stories on show: as their records have them, with what has changed since. */
export function useLikes({ item, token, isFollowed }: Options) {
  const [changed] = useState(() => createStore<ReadonlyMap<string, StoryLikes>>(new Map()));
  /** Stories whose like is on its way. */
  const sending = useRef(new Set<string>());
  const { id } = item;
  const likes = useStore(changed, (held) => held.get(id)) ?? { likes: item.likes ?? 0, liked: item.liked };

  useEffect(() => {
    if (!isFollowed || !token) return;
    const count = () =>
      social.storyActivity(token, id).then(
        (activity) =>
          changed.set((held) =>
            new Map(held).set(id, { liked: held.get(id)?.liked ?? false, likes: activity.likes ?? 0 }),
          ),
        () => undefined,
      );
    // The record may be from before the latest likes.
    void count();
    return onStoryActivityEvent(count);
  }, [changed, id, isFollowed, token]);

  async function toggle() {
    const turn = () => changed.set((held) => new Map(held).set(id, switched(held.get(id) ?? likes)));
    turn();
    if (sending.current.has(id)) return;
    sending.current.add(id);
    await sendLastWish({
      before: likes.liked,
      wanted: () => changed.get().get(id)?.liked,
      send: (on) => social.storyLike(token, id, on),
      refused: turn,
    });
    sending.current.delete(id);
  }
  return { ...likes, toggle };
}
