import type { GestureResponderEvent, ViewProps } from 'react-native';

/** Whether a button was pressed without a touch, as screen readers do, so that the press has no place. */
export function isFromKeys({ nativeEvent }: GestureResponderEvent): boolean {
  return !('pageX' in nativeEvent);
}

/**
 * For a slider: moves it a step back or on without a touch, as screen readers do; in a browser also arrow keys. Space
 * does `press`.
 */
export function steppable(step: (by: 1 | -1) => void, _press?: () => void): ViewProps {
  return {
    accessibilityActions: [{ name: 'increment' }, { name: 'decrement' }],
    onAccessibilityAction: ({ nativeEvent }) => step(nativeEvent.actionName === 'increment' ? 1 : -1),
  };
}

/** How a voice that is held without a touch goes on. */
export const PLAYS_ON: string = 'double tap';

/** For what is moved and chosen by touches of its own: answers keys by their names; a screen reader presses "Enter". */
export function answering(keys: Record<string, () => void>): ViewProps {
  return {
    accessibilityActions: [{ name: 'activate' }],
    onAccessibilityAction: () => keys.Enter?.(),
  };
}

/** For a radio whose choice does more than be seen: arrow keys only go there, and Enter or Space chooses it. */
export const CHOSEN_BY_PRESS: ViewProps = {};

/** For a large button that is tapped to go on or back: Space doesn't press it, but goes to `onSpace`, too. */
export const PASSES_SPACE: ViewProps = {};

/** Calls for each Space that neither writes nor presses anything, until the returned function is called. */
export function onSpace(_press: () => void): () => void {
  return () => undefined;
}

/** Lets keys press boxes, switches, tabs and links, and arrows walk through radios and tabs that stand together. */
export function answerKeys(): () => void {
  return () => undefined;
}
