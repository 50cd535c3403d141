import { isWithin } from './isWithin';

/** Asked at each tap, it answers whether that is the second of a double tap. The next one is a first tap again. */
export function createDoubleTap(ms = 300): () => boolean {
  let lastAt = -Infinity;
  return () => {
    const isSecond = isWithin(ms, lastAt);
    lastAt = isSecond ? -Infinity : Date.now();
    return isSecond;
  };
}
