import { TextInput, type TextStyle } from 'react-native';

/** Lets a field of several lines grow with its text, as the phone's does by itself. */
export const GROWING: TextStyle = {};

/** A field has the cursor, also while another app is in front. */
export function isWriting(): boolean {
  return Boolean(TextInput.State.currentlyFocusedInput());
}
