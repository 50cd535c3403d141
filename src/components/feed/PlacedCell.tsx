import { useRef } from 'react';
import { View, type ViewProps } from 'react-native';
import { useCellLayout } from '#/platform/cellLayout';

interface Props extends ViewProps {
  index: number;
}

/**
 * The `CellRendererComponent` of a list that follows what is in sight: the list is told of each cell's place also when
 * others come, go or grow above it, which a browser keeps to itself.
 */
export function PlacedCell({ index, onLayout, ...rest }: Props) {
  const cell = useRef<View>(null);
  return <View ref={cell} onLayout={useCellLayout(cell, onLayout, index)} {...rest} />;
}
