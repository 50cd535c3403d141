import type { KeyboardEvent } from 'react';
import type { GestureResponderEvent, ViewProps } from 'react-native';

/** Such a press comes as the key let go, or as a click with no count of clicks, at the page's corner. */
export function isFromKeys(event: GestureResponderEvent): boolean {
  const { nativeEvent } = event as { nativeEvent?: object };
  return !nativeEvent || ('detail' in nativeEvent && nativeEvent.detail === 0);
}

/** Up and down stay with the list around it. */
const STEPS = new Map<string, 1 | -1>([
  ['ArrowRight', 1],
  ['ArrowLeft', -1],
]);

export function steppable(step: (by: 1 | -1) => void): ViewProps {
  return {
    tabIndex: 0,
    onKeyDown(event: KeyboardEvent) {
      const by = STEPS.get(event.key);
      if (!by || event.altKey || event.ctrlKey || event.metaKey) return;
      event.preventDefault();
      step(by);
    },
  } as ViewProps;
}

export function answering(keys: Record<string, () => void>): ViewProps {
  return {
    tabIndex: 0,
    onKeyDown(event: KeyboardEvent) {
      if (!Object.hasOwn(keys, event.key) || event.altKey || event.ctrlKey || event.metaKey) return;
      event.preventDefault();
      keys[event.key]!();
    },
  } as ViewProps;
}
