import { FILL_ZOOM } from '#/components/canvas/momentAspect';
import type { ScreenRect } from '#/components/measure';

interface Size {
  width: number;
  height: number;
}

/** Where the frame begins to grow, counted from where it will stand. */
export interface FrameStart {
  scale: number;
  dx: number;
  dy: number;
}

/** How far the card's shape may differ from its media's and still count as the same. */
const SAME_SHAPE = 0.06;

/** The size at which the media stands whole in the window, or fills it where that cuts off little. */
export function frameFor(window: Size, aspect: number): Size {
  const isWide = aspect >= window.width / window.height;
  const width = isWide ? window.width : window.height * aspect;
  const height = isWide ? window.width / aspect : window.height;
  const cover = Math.max(window.width / width, window.height / height);
  return cover > 1.001 && cover <= FILL_ZOOM
    ? { width: width * cover, height: height * cover }
    : { width, height };
}

/** Over the card that the viewer opens from; without one, over a square in the middle. */
export function startFor(
  window: Size,
  frame: Size,
  aspect: number,
  rect: ScreenRect | null | undefined,
): FrameStart {
  const { x, y, w, h } = rect?.w
    ? rect
    : { x: 0, y: (window.height - window.width) / 2, w: window.width, h: window.width };
  const isSameShape = h > 0 && Math.abs(w / h / aspect - 1) < SAME_SHAPE;
  return {
    scale: isSameShape ? w / frame.width : Math.max(w / frame.width, h / frame.height),
    dx: x + w / 2 - window.width / 2,
    dy: y + h / 2 - window.height / 2,
  };
}
