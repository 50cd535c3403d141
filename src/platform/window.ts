import { useContext } from 'react';
import { Dimensions, useWindowDimensions } from 'react-native';
import { initialWindowMetrics, SafeAreaFrameContext } from 'react-native-safe-area-context';

/** The part of the screen that the app is drawn in. On the phone: all of it. */
export interface FrameSize {
  width: number;
  height: number;
}

/** The system's own answer leaves out its bars on some versions, though the app is drawn under them. */
export function useFrameSize(): FrameSize {
  const frame = useContext(SafeAreaFrameContext);
  const window = useWindowDimensions();
  const { width, height } = frame ?? window;
  return { width, height };
}

export function frameSize(): FrameSize {
  const window = Dimensions.get('window');
  const start = initialWindowMetrics?.frame;
  // A window that has another width by now was resized.
  const { width, height } = start && Math.abs(start.width - window.width) < 1 ? start : window;
  return { width, height };
}

/** How far the frame's left edge lies from the window's; measured and touched points count from the frame. */
export function frameLeft(): number {
  return 0;
}
