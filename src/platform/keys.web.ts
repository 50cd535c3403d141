import type { KeyboardEvent } from 'react';
import type { GestureResponderEvent, ViewProps } from 'react-native';

/** Such a press comes as the key let go, or as a click with no count of clicks, at the page's corner. */
export function isFromKeys(event: GestureResponderEvent): boolean {
  const { nativeEvent } = event as { nativeEvent?: object };
  return !nativeEvent || ('detail' in nativeEvent && nativeEvent.detail === 0);
}

/** Up and down aren't here: they scroll the list around, or go to the next line. */
const STEPS = new Map<string, 1 | -1>([
  ['ArrowRight', 1],
  ['ArrowLeft', -1],
]);

export function steppable(step: (by: 1 | -1) => void, press?: () => void): ViewProps {
  return {
    tabIndex: 0,
    onKeyDown(event: KeyboardEvent) {
      const by = STEPS.get(event.key);
      const presses = press && event.key === ' ';
      if (!(by || presses) || event.altKey || event.ctrlKey || event.metaKey) return;
      event.preventDefault();
      if (by) step(by);
      else if (!event.repeat) press?.();
    },
  } as ViewProps;
}

export const PLAYS_ON: string = 'press Space';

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

/** The key that presses each. A browser knows it for its own elements; ours hear Enter alone or, as links, nothing. */
const PRESSED_BY = new Map([
  ['checkbox', ' '],
  ['switch', ' '],
  ['radio', ' '],
  ['tab', ' '],
  ['link', 'Enter'],
]);

export const CHOSEN_BY_PRESS = { dataSet: { chosenBy: 'press' } } as ViewProps;

export const PASSES_SPACE = { dataSet: { space: 'passes' } } as ViewProps;

/** Elements that Space writes into or presses; one that is chosen already isn't pressed. */
const TAKES_SPACE = [
  'input',
  'textarea',
  '[contenteditable=true]',
  'button:not([data-space=passes])',
  '[role=button]:not([data-space=passes])',
  '[role=checkbox]',
  '[role=switch]',
  '[role=radio]:not([aria-checked=true])',
  '[role=tab]:not([aria-selected=true])',
].join();

export function onSpace(press: () => void): () => void {
  const answer = (event: globalThis.KeyboardEvent) => {
    const { target, key } = event;
    if (key !== ' ' || event.altKey || event.ctrlKey || event.metaKey) return;
    if (!(target instanceof Element) || target.matches(TAKES_SPACE)) return;
    // Else the page would scroll, and some browsers press a button when the key is let go.
    event.preventDefault();
    event.stopPropagation();
    if (event.type === 'keydown' && !event.repeat) press();
  };
  const watching = new AbortController();
  // Hears keys before the button itself does.
  for (const type of ['keydown', 'keyup'] as const)
    window.addEventListener(type, answer, { signal: watching.signal, capture: true });
  return () => watching.abort();
}

export function answerKeys(): () => void {
  const answer = (event: globalThis.KeyboardEvent) => {
    const { target, key } = event;
    if (!(target instanceof HTMLElement) || event.altKey || event.ctrlKey || event.metaKey) return;
    if (key === 'Tab') return document.querySelectorAll(GROUPS).forEach(leaveOneStop);
    if (target.matches('a, button, input, textarea')) return;
    const neighbour = besides(target, key);
    if (neighbour) goTo(neighbour);
    else if (PRESSED_BY.get(target.getAttribute('role') ?? '') !== key) return;
    else if (!event.repeat) target.click();
    event.preventDefault();
  };
  // Hears keys before the page's lists, which would scroll.
  document.addEventListener('keydown', answer, { capture: true });
  return () => document.removeEventListener('keydown', answer, { capture: true });
}

const GROUPS = '[role=radiogroup], [role=tablist]';
const IN_GROUPS = ['radio', 'tab'];

function allIn(group: Element): HTMLElement[] {
  const roles = IN_GROUPS.map((role) => `[role=${role}]:not([aria-disabled=true])`);
  return [...group.querySelectorAll<HTMLElement>(roles.join())];
}

/** Tab comes to a group once, to what is chosen there, and then leaves it: arrows walk inside. */
function leaveOneStop(group: Element) {
  const all = allIn(group);
  const stop =
    all.find((each) => each === document.activeElement) ??
    all.find((each) => each.matches('[aria-checked=true], [aria-selected=true]')) ??
    all[0];
  for (const each of all) each.tabIndex = each === stop ? 0 : -1;
}

/** A radio is chosen by going there, a tab only when it is pressed. */
function goTo(element: HTMLElement) {
  // What Tab doesn't come to shows no focus.
  element.tabIndex = 0;
  element.focus();
  if (element.matches('[role=radio]:not([data-chosen-by=press])')) element.click();
}

/** Sideways the next or previous one in its group, after the last the first; up and down the one in the next line. */
function besides(element: HTMLElement, key: string): HTMLElement | undefined {
  const group =
    key.startsWith('Arrow') && element.matches('[role=radio], [role=tab]') && element.closest(GROUPS);
  if (!group) return undefined;
  const all = allIn(group);
  const by = STEPS.get(key);
  if (by) return all.at((all.indexOf(element) + by) % all.length);
  const from = element.getBoundingClientRect();
  const way = key === 'ArrowDown' ? 1 : -1;
  const edge = way > 0 ? from.bottom : from.top;
  const [nearest] = all
    .map((each) => {
      const { left, top, width, height } = each.getBoundingClientRect();
      const below = Math.round(way * (top + height / 2 - edge));
      return { each, below, aside: Math.abs(left + width / 2 - from.left - from.width / 2) };
    })
    .filter(({ below }) => below > 0)
    .sort((a, b) => a.below - b.below || a.aside - b.aside);
  return nearest?.each;
}
