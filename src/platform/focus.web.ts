import type { View } from 'react-native';

/** A menu's own button, while what one of its rows has opened is in front. */
let waiting: HTMLElement | null = null;

export function keepFocus(): () => void {
  const focused = document.activeElement;
  if (!focused?.closest('[role=dialog]')) waiting = null;
  return () => {
    if (!(focused instanceof HTMLElement) || focused.matches('input, textarea')) return;
    // In the next frame, when nothing covers it any more.
    requestAnimationFrame(() => {
      const now = document.activeElement;
      const isFree = !now || now === document.body || now.closest('[inert]');
      if (!isFree) waiting = focused;
      else (focused.isConnected ? focused : waiting)?.focus({ preventScroll: true });
    });
  };
}

/** Then a screen reader tells what it is, and the next Tab goes to its first button. */
export function focusWithin(view: View | null): void {
  const element = view as HTMLElement | null;
  const isInside = () => !element || element.contains(document.activeElement);
  if (!isInside()) element?.focus({ preventScroll: true });
  // What it was opened from, such as a menu, may cover it until then.
  if (!isInside()) requestAnimationFrame(() => isInside() || element?.focus({ preventScroll: true }));
}
