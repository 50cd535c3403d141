import type { RefObject } from 'react';
import type { View, ViewProps, ViewStyle } from 'react-native';

/** For a cell that holds one view. */
export const ONE_VIEW: ViewStyle | undefined = undefined;

/** For a cell of a long list: the `onLayout` that its view needs to be told of its place, also when it merely moves. */
export function useCellLayout(
  _cell: RefObject<View | null>,
  onLayout: ViewProps['onLayout'],
  _index: number,
): ViewProps['onLayout'] {
  return onLayout;
}
