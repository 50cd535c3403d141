import { useMemo } from 'react';
import type { ViewStyle } from 'react-native';
import type { ReelPager } from './reelPager';
import type { Paging, ReelList } from './useReelPaging';

/** A wheel that is quiet for so long begins a new turn. */
const TURN_ENDS_MS = 140;

/** The browser itself brings the list to rest on pages; it tells of fingers, but of no drag. */
export function useReelPaging(pager: ReelPager): Paging {
  return useMemo(
    () => ({
      ref(list: ReelList | null) {
        pager.attach(list);
        const element = list?.getScrollableNode() as HTMLElement | undefined;
        return element && followWheel(element, pager);
      },
      style: { flex: 1, scrollSnapType: 'y mandatory' } as ViewStyle,
      onScroll: pager.onScroll,
      onTouchStart: pager.dragStart,
      onTouchEnd: pager.dragEnd,
      onTouchCancel: pager.dragEnd,
    }),
    [pager],
  );
}

export const snapStyle = { scrollSnapAlign: 'start', scrollSnapStop: 'always' } as ViewStyle;

/** A notch of the wheel is far less than a page, and the list would spring back from it. */
function followWheel(element: HTMLElement, pager: ReelPager): () => void {
  let turnedAt = 0;
  function turn(event: WheelEvent) {
    if (event.ctrlKey || Math.abs(event.deltaY) <= Math.abs(event.deltaX)) return;
    event.preventDefault();
    const begins = event.timeStamp - turnedAt > TURN_ENDS_MS;
    turnedAt = event.timeStamp;
    if (begins) pager.step(event.deltaY > 0 ? 1 : -1);
  }
  element.addEventListener('wheel', turn, { passive: false });
  return () => element.removeEventListener('wheel', turn);
}
