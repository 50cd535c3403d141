import type { GestureResponderEvent } from 'react-native';

/**
 * Asked at each tap, it answers whether that is the second of a double tap. The next one is a first tap again. `at`: when
 * the finger tapped, in ms, as a busy phone hears late of it.
 */
export function createDoubleTap(ms = 300): (at?: number) => boolean {
  let lastAt = -Infinity;
  return (at = Date.now()) => {
    const passed = at - lastAt;
    const isSecond = passed >= 0 && passed < ms;
    lastAt = isSecond ? -Infinity : at;
    return isSecond;
  };
}

/**
 * By the clock of all touches, which browsers and phones write in fields of their own. Some presses of keys come without
 * a native event.
 */
export const tappedAt = ({ nativeEvent, timeStamp }: GestureResponderEvent): number =>
  (nativeEvent as Partial<GestureResponderEvent['nativeEvent']> | undefined)?.timestamp ?? timeStamp;
