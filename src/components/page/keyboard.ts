import { useSyncExternalStore } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { hideKeyboard, keyboardHeight, onKeyboardHeight } from '#/platform/keyboard';

/** Between a composer and the keyboard. */
export const COMPOSER_GAP = 8;

/**
 * How far the keyboard reaches above the system bar at the bottom; 0 while it is hidden. What stands on the
 * window's bottom edge adds the bottom inset.
 */
export function useKeyboardHeight(): number {
  const covered = useSyncExternalStore(onKeyboardHeight, keyboardHeight, () => 0);
  const { bottom } = useSafeAreaInsets();
  return Math.max(0, covered - bottom);
}

/** The room that keeps content on the window's bottom edge clear of the keyboard, else of the system bar. */
export function useComposerBottomSpace(extra = 0): number {
  const height = useKeyboardHeight();
  const { bottom } = useSafeAreaInsets();
  return height > 0 ? height + bottom + extra : Math.max(bottom, extra);
}

export function hideKeyboardNow(): void {
  hideKeyboard();
}
