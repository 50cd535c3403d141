import type { TextInput } from 'react-native';

/** A browser's own bars come and go too; nothing this low is a keyboard. */
const LOWEST_KEYBOARD = 80;
const FIELDS = 'input, textarea, [contenteditable=true]';

export function keyboardHeight(): number {
  const seen = globalThis.visualViewport;
  if (!seen || seen.scale > 1.01) return 0;
  const covered = Math.round(window.innerHeight - seen.offsetTop - seen.height);
  return covered < LOWEST_KEYBOARD ? 0 : covered;
}

export function onKeyboardHeight(listener: () => void): () => void {
  const seen = globalThis.visualViewport;
  seen?.addEventListener('resize', listener);
  seen?.addEventListener('scroll', listener);
  return () => {
    seen?.removeEventListener('resize', listener);
    seen?.removeEventListener('scroll', listener);
  };
}

/** Only fields bring it up; a button keeps the focus for the next key. */
export function hideKeyboard(): void {
  const focused = document.activeElement;
  if (focused instanceof HTMLElement && focused.matches(FIELDS)) focused.blur();
}

export function setInputText(input: TextInput | null, text: string): void {
  // In the browser the field is the page's own element.
  const element = input as unknown as HTMLInputElement | HTMLTextAreaElement | null;
  if (element) element.value = text;
}

export const keyboardsEcho = false;
