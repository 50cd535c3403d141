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

/** A browser does this for its own boxes and links; ours are drawn, and hear Enter alone or, as links, nothing. */
const PRESSED_BY = new Map([
  ['checkbox', ' '],
  ['switch', ' '],
  ['radio', ' '],
  ['tab', ' '],
  ['link', 'Enter'],
]);

export function answerKeys(): () => void {
  const answer = (event: globalThis.KeyboardEvent) => {
    const { target, key } = event;
    if (!(target instanceof HTMLElement) || event.altKey || event.ctrlKey || event.metaKey) return;
    if (target.matches('a, button, input, textarea')) return;
    const neighbour = besides(target, STEPS.get(key));
    if (neighbour) neighbour.focus();
    else if (PRESSED_BY.get(target.getAttribute('role') ?? '') !== key) return;
    else if (!event.repeat) target.click();
    event.preventDefault();
  };
  // Before the page's own lists, which would scroll.
  document.addEventListener('keydown', answer, { capture: true });
  return () => document.removeEventListener('keydown', answer, { capture: true });
}

/** The next or previous one in its group; after the last comes the first. */
function besides(element: HTMLElement, by: 1 | -1 | undefined): HTMLElement | undefined {
  const group = by && element.closest('[role=radiogroup], [role=tablist]');
  if (!group) return undefined;
  const all = [
    ...group.querySelectorAll<HTMLElement>(`[role=${element.getAttribute('role')}][tabindex="0"]`),
  ];
  return all.at((all.indexOf(element) + by) % all.length);
}
