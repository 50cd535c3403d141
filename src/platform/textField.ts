import { TextInput, type TextInputProps, type TextInputScrollEvent, type TextStyle } from 'react-native';

/** Lets a field of several lines grow with its text, as the phone's does by itself. */
export const GROWING: TextStyle = {};

/** For a narrow field of several lines: what it asks for breaks into lines as well, as on a phone. */
export const HINT_IN_LINES: TextInputProps = {};

/**
 * Whether a field takes no text from outside while a key is on its way to the app. That key then tells what was there
 * before, with its letter.
 */
export const KEYS_COME_LATE: boolean = true;

/** How far down a field of several lines is scrolled. */
export const scrolledTo = ({ nativeEvent }: TextInputScrollEvent): number => nativeEvent.contentOffset.y;

/** A field has the cursor, also while another app is in front. */
export function isWriting(): boolean {
  return Boolean(TextInput.State.currentlyFocusedInput());
}
