import type { Text, View } from 'react-native';

/** The buttons that have opened what is up, oldest first. */
let openers: HTMLElement[] = [];

export function keepFocus(): () => void {
  const focused = document.activeElement;
  if (!(focused instanceof HTMLElement)) return () => undefined;
  const isInDialog = focused.closest('[role=dialog]') !== null;
  const before = isInDialog ? openers.filter((each) => each.isConnected && each !== focused) : [];
  const mine = [...before, focused];
  openers = mine;
  return () => {
    if (focused.matches('input, textarea')) return;
    // In the next frame, when nothing covers it any more.
    requestAnimationFrame(() => {
      const now = document.activeElement;
      const isFree = !now || now === document.body || now.closest('[inert], [aria-hidden=true]');
      // A menu's row is gone by then: the menu's own button takes its place.
      if (isFree) mine.findLast(isInReach)?.focus({ preventScroll: true });
    });
  };
}

function isInReach(element: HTMLElement): boolean {
  return element.isConnected && !element.closest('[inert]');
}

/** Then a screen reader tells what it is, and the next Tab goes to its first button. */
export function focusWithin(view: View | null): void {
  const element = view as HTMLElement | null;
  if (element) nameByTitle(element);
  const isInside = () => !element || element.contains(document.activeElement);
  if (!isInside()) element?.focus({ preventScroll: true });
  // What it was opened from, such as a menu, may cover it until then.
  if (!isInside()) requestAnimationFrame(() => isInside() || element?.focus({ preventScroll: true }));
}

/** Else a screen reader would tell all that stands in it. */
function nameByTitle(element: HTMLElement) {
  const title = element.querySelector('h1, [role=heading]');
  if (!title || element.hasAttribute('aria-label')) return;
  title.id ||= `title-${++titles}`;
  element.setAttribute('aria-labelledby', title.id);
  if (!element.hasAttribute('role')) element.setAttribute('role', 'group');
}

let titles = 0;

let byKeys = false;
document.addEventListener('keydown', () => void (byKeys = true), { capture: true });
document.addEventListener('pointerdown', () => void (byKeys = false), { capture: true });

export function goesByKeys(): boolean {
  return byKeys;
}

export function focusIfLost(view: View | Text | null): void {
  const now = document.activeElement;
  const element = view as HTMLElement | null;
  if (!element || (now && now !== document.body)) return;
  element.tabIndex = -1;
  element.focus({ preventScroll: true });
}
