import type { TextInput } from 'react-native';
import { fitField } from './growingFields';
import { ON_IPHONE } from './iphone';

/** A browser's own bars come and go too; nothing this low is a keyboard. */
const LOWEST_KEYBOARD = 80;
const FIELDS = 'input, textarea, [contenteditable=true]';

// An iPhone enlarges the page for a field with small letters, and leaves it so; people still enlarge it by two fingers.
if (ON_IPHONE) {
  const viewport = document.querySelector<HTMLMetaElement>('meta[name=viewport]');
  if (viewport) viewport.content += ', maximum-scale=1';
}

/** Kept, as every drawing asks for it, and measuring makes the browser lay out the page at once. */
let height = 0;
onKeyboardHeight(() => undefined);

export function keyboardHeight(): number {
  return height;
}

export function onKeyboardHeight(listener: () => void): () => void {
  const seen = globalThis.visualViewport;
  if (!seen) return () => undefined;
  const changed = () => {
    const covered = Math.round(window.innerHeight - seen.offsetTop - seen.height);
    height = covered < LOWEST_KEYBOARD || seen.scale > 1.01 ? 0 : covered;
    listener();
  };
  seen.addEventListener('resize', changed);
  seen.addEventListener('scroll', changed);
  return () => {
    seen.removeEventListener('resize', changed);
    seen.removeEventListener('scroll', changed);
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
  if (!element) return;
  element.value = text;
  fitField(element);
}

export const keyboardsEcho = false;
