import { useMemo } from 'react';
import { Dimensions, useWindowDimensions } from 'react-native';
import type { FrameSize } from './window';

/** The page is a phone: in a wider window the app stands in a frame of this width. */
const MAX_WIDTH = 430;

export function useFrameSize(): FrameSize {
  const { width, height } = useWindowDimensions();
  return useMemo(() => ({ width: Math.min(width, MAX_WIDTH), height }), [width, height]);
}

export function frameSize(): FrameSize {
  const { width, height } = Dimensions.get('window');
  return { width: Math.min(width, MAX_WIDTH), height };
}

export function frameLeft(): number {
  return Math.max(0, (Dimensions.get('window').width - MAX_WIDTH) / 2);
}
