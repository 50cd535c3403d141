import { useFrameSize } from '#/platform/window';

/** How wide a message may grow. */
export function useBubbleWidth(): number {
  return Math.round(0.76 * useFrameSize().width);
}
