import type { Text, View, ViewProps } from 'react-native';

const FIELD = 'input, textarea';

/** The buttons that opened the layers on show, oldest first. */
let openers: HTMLElement[] = [];

export function keepFocus(): () => void {
  const focused = document.activeElement;
  if (!(focused instanceof HTMLElement)) return () => undefined;
  const isInDialog = focused.closest('[role=dialog]') !== null;
  const before = isInDialog ? openers.filter((each) => each.isConnected && each !== focused) : [];
  const mine = [...before, focused];
  openers = mine;
  return () => {
    // After a finger's touch a field would bring the keyboard up.
    if (pressedBy === 'touch' && focused.matches(FIELD)) return;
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

/** With the focus there, a screen reader tells what has opened, and the next Tab goes to its first button. */
export function focusWithin(view: View | null): void {
  const element = view as HTMLElement | null;
  if (element) nameByTitle(element);
  const isInside = () => !element || element.contains(document.activeElement);
  if (!isInside()) element?.focus({ preventScroll: true });
  // Until the next frame it may be covered by what it was opened from, such as a menu.
  if (!isInside()) requestAnimationFrame(() => isInside() || element?.focus({ preventScroll: true }));
}

/** Names an element by its title: else a screen reader would tell all that stands in it. */
function nameByTitle(element: HTMLElement) {
  const title = element.querySelector('h1, [role=heading]');
  if (!title || element.hasAttribute('aria-label')) return;
  title.id ||= `title-${++titles}`;
  element.setAttribute('aria-labelledby', title.id);
  if (!element.hasAttribute('role')) element.setAttribute('role', 'group');
}

let titles = 0;

/** What was used last: a key, or a kind of pointer. */
let pressedBy = '';
document.addEventListener('keydown', () => void (pressedBy = 'key'), { capture: true });
document.addEventListener('pointerdown', ({ pointerType }) => void (pressedBy = pointerType), {
  capture: true,
});

export function goesByKeys(): boolean {
  return pressedBy === 'key';
}

export function focusIfLost(view: View | Text | null): void {
  const now = document.activeElement;
  const element = view as HTMLElement | null;
  if (!element || (now && now !== document.body)) return;
  element.tabIndex = -1;
  element.focus({ preventScroll: true });
}

/** Keeps the focus in the field: a pressed button would take it, and a phone's keyboard would close. */
export const keepsWriting = {
  onMouseDown(event: MouseEvent) {
    const isInField = (event.target as Element).closest(FIELD) !== null;
    if (!isInField && document.activeElement?.matches(FIELD)) event.preventDefault();
  },
} as ViewProps;
