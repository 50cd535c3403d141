import type { PressableProps } from 'react-native';

const ACTIONS = [{ name: 'longpress', label: 'Open the menu' }];

/**
 * For what opens a menu when it is held. The right button of a mouse, the menu key and Shift+F10 open it as well, and
 * screen readers tell that there is one.
 */
export function opensMenu(open: (() => void) | undefined): PressableProps {
  if (!open) return {};
  const inBrowsers = {
    'aria-haspopup': 'dialog',
    onContextMenu(event: { preventDefault(): void }) {
      event.preventDefault();
      open();
    },
  };
  return {
    onLongPress: open,
    accessibilityActions: ACTIONS,
    onAccessibilityAction: open,
    ...inBrowsers,
  };
}
