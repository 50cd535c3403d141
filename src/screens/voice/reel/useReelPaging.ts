import { type RefCallback, useMemo } from 'react';
import { PixelRatio, type FlatList, type FlatListProps, type ViewStyle } from 'react-native';
import type { PostView } from '#/api/postView';
import type { ReelPager } from './reelPager';

export type ReelList = FlatList<PostView>;

/** What makes a list move by whole pages, one at a swipe. */
export interface Paging extends Partial<FlatListProps<PostView>> {
  ref: RefCallback<ReelList>;
}

/** `pages` counts all that is as high as a page. */
export function useReelPaging(pager: ReelPager, height: number, pages: number): Paging {
  return useMemo(
    () => ({
      ref: pager.attach,
      snapToOffsets: pageTops(pages, height, PixelRatio.get()),
      disableIntervalMomentum: true,
      decelerationRate: 'normal',
      onScroll: pager.onScroll,
      onScrollBeginDrag: pager.dragStart,
      onScrollEndDrag: pager.dragEnd,
      onMomentumScrollEnd: pager.momentumEnd,
    }),
    [pager, height, pages],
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
