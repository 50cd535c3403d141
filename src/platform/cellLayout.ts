import type { RefObject } from 'react';
import type { View, ViewProps } from 'react-native';

/** For a cell of a long list, which holds one view: what `cell` needs so that `onLayout` is told of its place. */
export function useCellLayout(
  _cell: RefObject<View | null>,
  style: ViewProps['style'],
  onLayout: ViewProps['onLayout'],
): Pick<ViewProps, 'style' | 'onLayout'> {
  return { style, onLayout };
}
