import type { FlatList, NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import type { PostView } from '#/api/postView';
import type { ReelQueue } from './reelQueue';

export type ScrollEvent = NativeSyntheticEvent<NativeScrollEvent>;

/** Tells which page a scrolling list shows, and brings it to rest on whole pages. */
export interface ReelPager {
  attach: (list: FlatList<PostView> | null) => void;
  /** The page on show stays on show. */
  setHeight: (height: number) => void;
  onScroll: (event: ScrollEvent) => void;
  dragStart: () => void;
  dragEnd: () => void;
  momentumEnd: (event: ScrollEvent) => void;
  /** Posts before the page on show have left the list. */
  moveUp: (pages: number) => void;
  goTo: (page: number) => void;
  /** To the next page (1) or the one before (-1); steps that follow each other quickly add up. */
  step: (pages: 1 | -1) => void;
  /** The page that the list is on its way to, or shows. */
  goal: () => number;
  /** Other posts may stand where the list rests now. */
  look: () => void;
  /** The list starts again from its top. */
  reset: () => void;
  dispose: () => void;
}

/** So far from the page on show, in pages, another one takes over while the list still moves. */
const TAKES_OVER = 0.8;
const SETTLE_MS = 160;
/** A list this near to a page's edge rests on it. */
const AT_REST = 2;

export function createReelPager({ state, tracker, showPage, settle, noteScroll }: ReelQueue): ReelPager {
  let list: FlatList<PostView> | null = null;
  let height = 0;
  let offset = 0;
  let dragging = false;
  /** Where the list is on its way to. */
  let heading: number | null = null;
  let settling: ReturnType<typeof setTimeout> | undefined;

  return {
    attach(next) {
      list = next;
    },
    setHeight(next) {
      const before = height;
      height = next;
      if (before > 0 && before !== next) jump(state.get().page * next);
    },
    onScroll(event) {
      offset = event.nativeEvent.contentOffset.y;
      noteScroll(dragging);
      settleSoon();
      tracker.onScroll(event);
      followOffset(false);
    },
    dragStart() {
      dragging = true;
      heading = null;
      noteScroll(true);
    },
    dragEnd() {
      dragging = false;
      noteScroll(false);
      followOffset(true);
      settleSoon();
    },
    momentumEnd(event) {
      offset = event.nativeEvent.contentOffset.y;
      followOffset(true);
      settleSoon();
    },
    moveUp: (pages) => jump(offset - pages * height),
    goTo,
    step: (pages) => goTo(goal() + pages),
    goal,
    look: settleSoon,
    reset() {
      offset = 0;
      heading = null;
      clearTimeout(settling);
      // A new list tells of no scrolling until it moves.
      tracker.onScroll({ nativeEvent: { contentOffset: { y: 0 } } });
    },
    dispose: () => clearTimeout(settling),
  };

  function goal(): number {
    return heading ?? Math.round(offset / height);
  }

  function goTo(page: number): void {
    const end = state.get().posts?.length ?? 0;
    heading = Math.max(0, Math.min(end, page));
    list?.scrollToOffset({ offset: heading * height, animated: true });
    settleSoon();
  }

  function jump(to: number): void {
    heading = null;
    offset = Math.max(0, to);
    list?.scrollToOffset({ offset, animated: false });
  }

  function followOffset(always: boolean): void {
    const { posts, page } = state.get();
    if (height === 0 || !posts) return;
    const place = offset / height;
    if (!always && Math.abs(place - page) < TAKES_OVER) return;
    showPage(Math.max(0, Math.min(posts.length - 1, Math.round(place))));
  }

  function settleSoon(): void {
    clearTimeout(settling);
    settling = setTimeout(() => {
      heading = null;
      if (dragging || state.get().refreshing || height === 0) return;
      followOffset(true);
      settle();
      const edge = Math.round(offset / height) * height;
      if (offset > 1 && Math.abs(offset - edge) > AT_REST)
        list?.scrollToOffset({ offset: edge, animated: true });
    }, SETTLE_MS);
  }
}
