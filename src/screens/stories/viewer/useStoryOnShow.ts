import { useEffect, useEffectEvent, useState } from 'react';
import type { StoryItem } from '#/contract/stories';
import { serverTime } from '#/lib/serverTime';
import { placeAmong, visibleItems } from './playing';

const TICK_MS = 30_000;

/** Which story is on show. One whose day ends gives way to the next, and after the last the viewer closes. */
export function useStoryOnShow(items: StoryItem[], isHighlight: boolean, onClose: () => void) {
  const [now, setNow] = useState(serverTime);
  useEffect(() => {
    const clock = setInterval(() => setNow(serverTime()), TICK_MS);
    return () => clearInterval(clock);
  }, []);

  /** The place among all items, gone ones included: a story that leaves before it doesn't move it. */
  const [at, setAt] = useState(0);
  const visible = visibleItems(items, isHighlight, now);
  const index = placeAmong(visible, items, at);
  const isOver = index < 0;
  const over = useEffectEvent(onClose);
  useEffect(() => {
    if (isOver) over();
  }, [isOver]);

  function move(by: 1 | -1) {
    const target = visible[index + by];
    if (target) setAt(items.indexOf(target));
    else if (by > 0) onClose();
  }
  return { visible, index, now, next: () => move(1), previous: () => move(-1) };
}
