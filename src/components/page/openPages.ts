import { useContext, useEffect, useEffectEvent, useLayoutEffect } from 'react';
import { BackPlaceContext, belongsTo } from '#/lib/backLayers';
import { LEVELS } from '#/lib/levels';
import { useCloseWithOthers } from '#/lib/overlayCount';
import { createStore, useStore } from '#/lib/store';
import type { BackPlace } from '#/platform/backStack';

interface OpenPage {
  place: BackPlace;
  level: number;
}

/** In the order of opening. */
const pages = createStore<readonly OpenPage[]>([]);

/** Tells the other pages that this one is open. Answers whether one of them covers it: keys and readers pass it by. */
export function usePageCovered(open: boolean, place: BackPlace, level: number): boolean {
  useLayoutEffect(() => {
    if (!open) return undefined;
    pages.set((held) => [...held, { place, level }]);
    return () => pages.set((held) => held.filter((page) => page.place !== place));
  }, [open, place, level]);
  return useStore(pages, (held) => {
    const at = held.findIndex((page) => page.place === place);
    const above = (page: OpenPage, index: number) =>
      page.place.inside === place.inside && (page.level > level || (page.level === level && index > at));
    return at >= 0 && held.some(above);
  });
}

/** Closes what has opened inside a page together with that, and at once if it comes when that has closed. */
export function useCloseWithPage(open: boolean, close: () => void): void {
  const around = useContext(BackPlaceContext);
  const closed = useEffectEvent(close);
  useEffect(() => {
    if (!open) return undefined;
    let listens = true;
    const look = () => {
      if (listens && belongsTo(around, isClosedPage)) closed();
    };
    look();
    // Later: a page that only changes its level closes and opens within one drawing.
    const stop = pages.subscribe(() => queueMicrotask(look));
    return () => {
      listens = false;
      stop();
    };
  }, [open, around]);
}

/** The same for a layer over the whole app, which also closes when the user is led elsewhere. */
export function useCloseLayer(open: boolean, close: () => void): void {
  useCloseWithPage(open, close);
  useCloseWithOthers(open, () => close());
}

/** What is open in a hidden tab waits there. */
const isClosedPage = ({ level, opened }: BackPlace) => level > LEVELS.ground && opened === 0;

/** Whether a page lies over what the caller stands in, for content that is no page itself. */
export function useCoveredWithin(): boolean {
  const around = useContext(BackPlaceContext);
  return useStore(pages, (held) => held.some(({ place }) => place.inside === around));
}

/** Whether a page has opened another one inside itself, which then lies over the tab bar, too. */
export function useInnerPage(): boolean {
  return useStore(pages, (held) =>
    held.some(({ place: { inside } }) => held.some((page) => page.place === inside)),
  );
}
