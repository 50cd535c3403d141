import type { TextInputProps, TextInputScrollEvent, TextStyle } from 'react-native';

export const GROWING = { fieldSizing: 'content' } as TextStyle;

export const HINT_IN_LINES = { dataSet: { hint: 'lines' } } as TextInputProps;

export const KEYS_COME_LATE: boolean = false;

/** The browser's own event comes through, which doesn't say it. */
export const scrolledTo = ({ target }: TextInputScrollEvent): number =>
  (target as unknown as Element).scrollTop;

export function isWriting(): boolean {
  return document.activeElement?.matches('input, textarea') ?? false;
}
