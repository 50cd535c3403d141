import { useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';

const last = new Map<string, number>();

/**
 * A view's own width in whole units; 0 until it is laid out. Views of one `kind` mostly share a width: a new one begins
 * with the last one's, so that the rows of a list needn't be drawn twice.
 */
export function useWidth(kind?: string): [number, (event: LayoutChangeEvent) => void] {
  const [width, setWidth] = useState(() => (kind && last.get(kind)) || 0);
  return [
    width,
    ({ nativeEvent }) => {
      const measured = Math.round(nativeEvent.layout.width);
      if (kind) last.set(kind, measured);
      setWidth(measured);
    },
  ];
}
