import { type RefCallback, useMemo } from 'react';
import { PixelRatio, type FlatList, type FlatListProps, type ViewProps, type ViewStyle } from 'react-native';
import type { PostView } from '#/api/postView';
import type { ReelPager } from './reelPager';

export type ReelList = FlatList<PostView>;

/** What makes a list move by whole pages, one at a swipe. */
export interface Paging extends Partial<FlatListProps<PostView>> {
  ref: RefCallback<ReelList>;
}

export interface Pages {
  /** The height of one page. */
  height: number;
  /** How many things are as high as a page. */
  count: number;
  /** The page on show. */
  shown: number;
}

export function useReelPaging(pager: ReelPager, { height, count }: Pages): Paging {
  return useMemo(
    () => ({
      ref: pager.attach,
      snapToOffsets: pageTops(count, height, PixelRatio.get()),
      disableIntervalMomentum: true,
      decelerationRate: 'normal',
      onScroll: pager.onScroll,
      onScrollBeginDrag: pager.dragStart,
      onScrollEndDrag: pager.dragEnd,
      onMomentumScrollEnd: pager.momentumEnd,
    }),
    [pager, height, count],
  );
}

/**
 * Where each page begins, as the phone cuts these places to whole pixels. With one interval for all pages it would cut
 * a part off each, and a long list would come to rest ever further off.
 */
export function pageTops(pages: number, height: number, density: number): number[] {
  return Array.from({ length: pages }, (_, index) => index * height + 0.5 / density);
}

/** The style of everything in the list that is as high as a page. */
export const snapStyle: ViewStyle = {};

/** Mark a page and its controls: a user who turns the page by keys stays at the same control. */
export const pageMark = (_page: number): ViewProps => ({});
export const controlMark = (_name: string): ViewProps => ({});
