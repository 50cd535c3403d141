import { useEffect } from 'react';
import type { StoryItem } from '#/contract/stories';
import { sendLastWish } from '#/lib/lastWish';
import { createLoader } from '#/lib/serverBack';
import { createStore, useStore, type Store } from '#/lib/store';
import { onStoryActivityEvent } from '#/lib/stories/storyBuses';
import { social } from '#/social';

interface StoryLikes {
  likes: number;
  liked: boolean;
}

/** What has changed since the stories' records were made. It outlasts the viewer's openings: the records may not. */
export interface LikeChanges {
  changed: Store<ReadonlyMap<string, StoryLikes>>;
  /** Stories whose like is on its way. */
  sending: Set<string>;
}

export const createLikeChanges = (): LikeChanges => ({
  changed: createStore<ReadonlyMap<string, StoryLikes>>(new Map()),
  sending: new Set(),
});

interface Options extends LikeChanges {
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
export function useLikes({ item, token, isFollowed, changed, sending }: Options) {
  const { id } = item;
  const likes = useStore(changed, (held) => held.get(id)) ?? { likes: item.likes ?? 0, liked: item.liked };

  useEffect(() => {
    if (!isFollowed || !token) return;
    const { load, stop } = createLoader(
      () => social.storyActivity(token, id),
      ({ likes: now = 0 }) =>
        changed.set((held) => new Map(held).set(id, { liked: held.get(id)?.liked ?? false, likes: now })),
    );
    // The record may be from before the latest likes.
    void load();
    const stopNews = onStoryActivityEvent(load);
    return () => {
      stopNews();
      stop();
    };
  }, [changed, id, isFollowed, token]);

  async function toggle() {
    const turn = () => changed.set((held) => new Map(held).set(id, switched(held.get(id) ?? likes)));
    turn();
    if (sending.has(id)) return;
    sending.add(id);
    await sendLastWish({
      before: likes.liked,
      wanted: () => changed.get().get(id)?.liked,
      send: (on) => social.storyLike(token, id, on),
      refused: turn,
    });
    sending.delete(id);
  }
  return { ...likes, toggle };
}
