import { useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';

/** A view's own width in whole units; 0 until it is laid out. */
export function useWidth(): [number, (event: LayoutChangeEvent) => void] {
  const [width, setWidth] = useState(0);
  return [width, ({ nativeEvent }) => setWidth(Math.round(nativeEvent.layout.width))];
}
