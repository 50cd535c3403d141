import type { ScrollView } from 'react-native';

/** What can be scrolled, as its ref gives it. */
export type Scroller = Pick<ScrollView, 'getScrollableNode'> | null;

/**
 * Fades a scrolled view towards each end that has more. The phone has that from `fadingEdgeLength`, given beside it.
 * Both serve as a ref.
 */
export function fadeEndsAcross(_list: Scroller): void {}
export function fadeEndsDown(_list: Scroller): void {}
