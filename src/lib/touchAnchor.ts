import type { NativeTouchEvent } from 'react-native';
import { frameLeft } from '#/platform/window';

/** A point of the phone frame. */
export interface TouchAnchor {
  x: number;
  y: number;
}

/** How long after a touch what opens still belongs to it. */
const FRESH_MS = 2500;
const PRESS_MS = 300;

let point: TouchAnchor | null = null;
let touching = false;
let lastEnd = 0;

/** Spread on the app's root view: remembers where the last touch began. A mouse sends pointer events alone. */
export const touchProps = {
  onTouchStartCapture: begin,
  onTouchEndCapture: end,
  onTouchCancelCapture: end,
  onPointerDown: begin,
  onPointerUp: end,
  onPointerCancel: end,
};

/** Where the user touches or has just touched; null when what opens now opens by itself. */
export function getAnchor(): TouchAnchor | null {
  return touching || Date.now() - lastEnd < FRESH_MS ? point : null;
}

/**
 * Whether what closed at this moment was closed by a press. A phone's buttons are pressed before the finger counts as
 * lifted, a browser's after it.
 */
export function wasPressed(at: number): boolean {
  return !touching && Math.abs(at - lastEnd) < PRESS_MS;
}

type Touch = Pick<NativeTouchEvent, 'pageX' | 'pageY'>;

function begin({
  nativeEvent,
}: {
  nativeEvent: Partial<Touch> & { changedTouches?: ArrayLike<Touch> };
}): void {
  const { pageX, pageY } = nativeEvent.changedTouches?.[0] ?? nativeEvent;
  if (pageX === undefined || pageY === undefined) return;
  point = { x: pageX - frameLeft(), y: pageY };
  touching = true;
}

function end(): void {
  touching = false;
  lastEnd = Date.now();
}
