import type { GestureResponderEvent, ViewProps } from 'react-native';
import type { TouchStart } from './touchStarts';

export type { TouchStart };

/** In the whole page. */
export function touchStarts(isKept: (touch: TouchStart) => boolean): ViewProps {
  let kept = false;
  let mayClick = false;
  /** Buttons are pressed by the click, and fields have the focus before it. */
  function swallow(event: Event): void {
    if (!mayClick) return;
    event.preventDefault();
    event.stopPropagation();
    mayClick = event.type !== 'click';
  }
  function keepAway(event: GestureResponderEvent): boolean {
    if (kept) event.stopPropagation();
    return false;
  }
  const listen = { capture: true };
  window.addEventListener(
    'pointerdown',
    ({ pageX, pageY, timeStamp, button }) => {
      kept = button === 0 && isKept({ x: pageX, y: pageY, at: timeStamp });
      mayClick = kept;
    },
    listen,
  );
  // It has become a stroke.
  window.addEventListener('pointercancel', () => (mayClick = false), listen);
  window.addEventListener('mousedown', swallow, listen);
  window.addEventListener('click', swallow, listen);
  return { onStartShouldSetResponderCapture: keepAway, onMoveShouldSetResponderCapture: keepAway };
}
