import { Keyboard, type TextInput } from 'react-native';
import { KeyboardEvents } from 'react-native-keyboard-controller';

let height = 0;
const listeners = new Set<() => void>();

KeyboardEvents.addListener('keyboardWillShow', (event) => change(event.height));
KeyboardEvents.addListener('keyboardDidShow', (event) => change(event.height));
KeyboardEvents.addListener('keyboardWillHide', () => change(0));
KeyboardEvents.addListener('keyboardDidHide', () => change(0));

/** How much of the window the keyboard covers, from the window's bottom edge; 0 while it is hidden. */
export function keyboardHeight(): number {
  return height;
}

export function onKeyboardHeight(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export function hideKeyboard(): void {
  Keyboard.dismiss();
}

/**
 * Puts a text into a field that keeps its text itself (one without `value`), so that nothing is drawn again. Inside
 * `onChangeText` the phone refuses it: what was typed counts as newer there until a turn later.
 */
export function setInputText(input: TextInput | null, text: string): void {
  // A text that equals the last one set here doesn't reach the field, whatever was typed since: another one goes first.
  input?.setNativeProps({ text: `${text} ` });
  input?.setNativeProps({ text });
}

function change(next: number): void {
  if (next === height) return;
  height = next;
  for (const listener of [...listeners]) listener();
}

/** Some phones' keyboards put a text back into a field that was just cleared. */
export const keyboardsEcho = true;
