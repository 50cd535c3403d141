import type { Text, View, ViewProps } from 'react-native';

/** Remembers which button has the keyboard's focus; the returned function gives it back. On a phone none has it. */
export function keepFocus(): () => void {
  return () => undefined;
}

/** Moves the keyboard's focus into what has just opened, unless a field there has it already. */
export function focusWithin(_view: View | null): void {}

/** Moves the focus back to the field that had it last, as when its text was refused, for a user who goes by keys. */
export function focusLastField(): void {}

/** Whether the last thing pressed was a key. */
export function goesByKeys(): boolean {
  return false;
}

/** Whether a finger was used last: a field that gets the focus then brings the keyboard up. */
export function goesByTouch(): boolean {
  return true;
}

/** Moves the keyboard's focus to what took the place of the button or field that had it. */
export function focusIfLost(_view: View | Text | null): void {}

/** Moves the keyboard's focus on, if `from` has it. */
export function passFocus(_from: View | null | undefined, _to: View | null | undefined): void {}

/** For a view that holds buttons beside a field: whoever writes there goes on writing after pressing one. */
export const keepsWriting: ViewProps = {};
