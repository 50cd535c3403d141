import type { GestureResponderEvent, ViewProps } from 'react-native';
import type { TouchStart } from './touchStarts';

export type { TouchStart };

/** In the whole page. */
export function touchStarts(isKept: (touch: TouchStart) => boolean): ViewProps {
  /** Whether the last touch or mouse button that went down is. */
  let kept = false;
  const asks = ({ pageX, pageY, timeStamp, button }: MouseEvent) =>
    button === 0 && isKept({ x: pageX, y: pageY, at: timeStamp });
  /**
   * Buttons are pressed by the click, and fields have the focus before it. These are asked for themselves, too: a busy
   * page hears of a second touch before the first one's click. Those of keys and scripts have no place, nor a detail.
   */
  function swallow(event: MouseEvent): void {
    if (event.detail === 0 || !(asks(event) || kept)) return;
    event.preventDefault();
    event.stopPropagation();
  }
  function keepAway(event: GestureResponderEvent): boolean {
    if (kept) event.stopPropagation();
    return false;
  }
  const listen = { capture: true };
  window.addEventListener('pointerdown', (event) => void (kept = asks(event)), listen);
  window.addEventListener('mousedown', swallow, listen);
  window.addEventListener('click', swallow, listen);
  return { onStartShouldSetResponderCapture: keepAway, onMoveShouldSetResponderCapture: keepAway };
}
