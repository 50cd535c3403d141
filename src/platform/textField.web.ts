import type { TextInputProps, TextInputScrollEvent, TextStyle } from 'react-native';
import { GROWS } from './growingFields';

/** Letters that are taller than their line would bring up a scroll bar in some browsers, which takes room from the text. */
export const GROWING = { ...GROWS, scrollbarWidth: 'none' } as object as TextStyle;

export const HINT_IN_LINES = { dataSet: { hint: 'lines' } } as TextInputProps;

export const KEYS_COME_LATE: boolean = false;

/** The browser's own event comes through, which doesn't say it. */
export const scrolledTo = ({ target }: TextInputScrollEvent): number =>
  (target as unknown as Element).scrollTop;

export function isWriting(): boolean {
  return document.activeElement?.matches('input, textarea') ?? false;
}
