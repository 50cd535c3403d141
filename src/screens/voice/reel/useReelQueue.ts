/*
 * Creates one queue and one pager for the life of the component and keeps them in step. Posts from
 * the queue's state give the tracker its layouts, while changes of the list itself reach the pager
 * in layout effects, before the browser or phone paints.
 */
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useOnPostDeleted } from '#/lib/posts/postEvents';
import { useStore } from '#/lib/store';
import { useOnSwitch } from '#/components/useOnSwitch';
import { createReelPager, type ReelPager } from './reelPager';
import { createReelQueue, type ReelQueue, type ReelState } from './reelQueue';

interface Reel {
  queue: ReelQueue;
  pager: ReelPager;
  state: ReelState;
}

/** The posts of the reel, and the list that pages through them. */
export function useReelQueue(token: string, tabOn: boolean, height: number): Reel {
  const [queue] = useState(createReelQueue);
  const [pager] = useState(() => createReelPager(queue));
  const state = useStore(queue.state);
  const { posts, listKey, movedUp } = state;

  useEffect(() => void queue.start(token), [queue, token]);
  useEffect(
    () => () => {
      queue.dispose();
      pager.dispose();
    },
    [queue, pager],
  );
  useOnPostDeleted(queue.remove);
  useOnSwitch(tabOn, () => {
    if (tabOn) queue.enter();
    queue.warmAhead();
  });

  useEffect(() => {
    if (height === 0) return;
    queue.tracker.setViewport(height);
    // With a height of 800 the third post begins at 1600.
    posts?.forEach(({ id, mine }, index) => queue.tracker.setLayout(id, index * height, height, index, mine));
    return () => {
      // Read from the store at cleanup, not from the closure: this gives the newer posts, so only
      // those that dropped out are moved away.
      const held = new Set(queue.state.get().posts?.map(({ id }) => id));
      // Another post stands there now: nobody sees this one any more.
      posts?.forEach(({ id, mine }, index) => {
        if (!held.has(id)) queue.tracker.setLayout(id, -Infinity, 1, index, mine);
      });
    };
  }, [queue, posts, height]);

  // Before the new list is seen: its pages must stand where the old ones did.
  const place = useRef({ listKey, movedUp });
  useLayoutEffect(() => {
    // The counter only grows in meaning by its difference: from 2 to 5 moves the pager by 3. A new
    // list key resets it instead.
    const before = place.current;
    place.current = { listKey, movedUp };
    if (listKey !== before.listKey) pager.reset();
    else if (movedUp !== before.movedUp) pager.moveUp(movedUp - before.movedUp);
  }, [pager, listKey, movedUp]);
  useLayoutEffect(() => pager.setHeight(height), [pager, height]);
  const count = posts?.length ?? 0;
  useEffect(() => pager.look(), [pager, count]);
  return { queue, pager, state };
}
