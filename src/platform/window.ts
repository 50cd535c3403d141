import { Dimensions, useWindowDimensions } from 'react-native';

/** The part of the screen that the app is drawn in. On the phone: all of it. */
export interface FrameSize {
  width: number;
  height: number;
}

export function useFrameSize(): FrameSize {
  const { width, height } = useWindowDimensions();
  return { width, height };
}

export function frameSize(): FrameSize {
  const { width, height } = Dimensions.get('window');
  return { width, height };
}

/** How far the frame's left edge lies from the window's; measured and touched points count from the frame. */
export function frameLeft(): number {
  return 0;
}
