import { type RefCallback, useMemo } from 'react';
import type { FlatList, FlatListProps, ViewStyle } from 'react-native';
import type { PostView } from '#/api/postView';
import type { ReelPager } from './reelPager';

export type ReelList = FlatList<PostView>;

/** What makes a list move by whole pages, one at a swipe. */
export interface Paging extends Partial<FlatListProps<PostView>> {
  ref: RefCallback<ReelList>;
}

export function useReelPaging(pager: ReelPager, height: number): Paging {
  return useMemo(
    () => ({
      ref: pager.attach,
      snapToInterval: height,
      snapToAlignment: 'start',
      disableIntervalMomentum: true,
      decelerationRate: 'normal',
      onScroll: pager.onScroll,
      onScrollBeginDrag: pager.dragStart,
      onScrollEndDrag: pager.dragEnd,
      onMomentumScrollEnd: pager.momentumEnd,
    }),
    [pager, height],
  );
}

/** Of everything in the list that is as high as a page. */
export const snapStyle: ViewStyle = {};
