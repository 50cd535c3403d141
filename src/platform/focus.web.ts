import type { Text, View, ViewProps } from 'react-native';
import { focusPlaceOf, isInReach, watchRemovals } from './focusPlaces';

const FIELD = 'input, textarea';

/** The buttons that opened the layers on show, oldest first. */
let openers: HTMLElement[] = [];

export function keepFocus(): () => void {
  const focused = stopWatching && isNowhere() ? last : document.activeElement;
  if (!(focused instanceof HTMLElement)) return () => undefined;
  const isInDialog = focused.closest('[role=dialog]') !== null;
  const before = isInDialog ? openers.filter((each) => each.isConnected && each !== focused) : [];
  const mine = [...before, focused];
  openers = mine;
  return () => {
    // After a finger's touch a field would bring the keyboard up.
    if (pointer === 'touch' && !stopWatching && focused.matches(FIELD)) return;
    // In the next frame, when nothing covers it any more.
    requestAnimationFrame(() => {
      // A menu's row is gone by then: the menu's own button takes its place.
      if (!isLost()) return;
      const opener = mine.findLast(isInReach);
      const [first] = mine;
      if (opener) giveBack(opener);
      else if (stopWatching && first && !isCovered(first)) focusPlaceOf(first);
    });
  };
}

/** Where only a field was written in by keys, the browser would draw the frame that shows others where they are. */
function giveBack(opener: HTMLElement): void {
  if (!stopWatching) {
    opener.dataset.unframed = '';
    opener.addEventListener('blur', () => delete opener.dataset.unframed, { once: true });
  }
  opener.focus({ preventScroll: true });
}

function isCovered(element: HTMLElement): boolean {
  return element.isConnected && element.closest('[inert]') !== null;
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
let pointer = '';
/** Set while the user goes through the page by keys. Writing doesn't count: a phone's own keyboard has keys, too. */
let stopWatching: (() => void) | null = null;
const CAPTURE = { capture: true };
document.addEventListener(
  'keydown',
  ({ key, target }) => {
    pressedBy = 'key';
    const writes = key !== 'Tab' && key !== 'Escape' && target instanceof Element && target.matches(FIELD);
    if (!writes) stopWatching ??= watchRemovals(regain);
  },
  CAPTURE,
);
document.addEventListener(
  'pointerdown',
  ({ pointerType }) => {
    pressedBy = pointer = pointerType;
    stopWatching?.();
    stopWatching = null;
  },
  CAPTURE,
);

/** The last element with the focus, and the last field. */
let last: HTMLElement | null = null;
let lastField: HTMLElement | null = null;
document.addEventListener('focusin', ({ target }) => {
  last = target as HTMLElement;
  if (last.matches(FIELD)) lastField = last;
});

export function focusLastField(): void {
  if (stopWatching && lastField && isInReach(lastField)) lastField.focus({ preventScroll: true });
}

function isNowhere(): boolean {
  return !document.activeElement || document.activeElement === document.body;
}

/** Also where the browser still has to take the focus from what is hidden by now. */
function isLost(): boolean {
  return isNowhere() || document.activeElement!.closest('[inert], [aria-hidden=true]') !== null;
}

/** The element that lost the focus because it can't be pressed for a while. */
let off: HTMLElement | null = null;

/** The element with the focus may have left the page, as with a deleted message: then what stands there takes it. */
function regain() {
  const lost = last;
  if (lost?.matches(':disabled')) off = lost;
  if (!lost || !isNowhere()) return;
  if (lost.isConnected) {
    if (off === lost && isInReach(lost)) lost.focus({ preventScroll: true });
    return;
  }
  // What closes may know better where the focus goes, as a menu does, and moves it in the next frame.
  requestAnimationFrame(() =>
    requestAnimationFrame(() => {
      if (last === lost && isNowhere() && stopWatching) focusPlaceOf(lost);
    }),
  );
}

export function goesByKeys(): boolean {
  return pressedBy === 'key';
}

export function goesByTouch(): boolean {
  return pressedBy !== 'key' && pressedBy !== 'mouse';
}

export function focusIfLost(view: View | Text | null): void {
  const element = view as HTMLElement | null;
  if (!element || !isLost()) return;
  element.tabIndex = -1;
  element.focus({ preventScroll: true });
}

export function passFocus(from: View | null | undefined, to: View | null | undefined): void {
  const isThere = from && document.activeElement === (from as unknown as Element);
  if (isThere) (to as HTMLElement | null | undefined)?.focus({ preventScroll: true });
}

/** Keeps the focus in the field: a pressed button would take it, and a phone's keyboard would close. */
export const keepsWriting = {
  onMouseDown(event: MouseEvent) {
    const isInField = (event.target as Element).closest(FIELD) !== null;
    if (!isInField && document.activeElement?.matches(FIELD)) event.preventDefault();
  },
} as ViewProps;
