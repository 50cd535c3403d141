import type { TextInputProps, TextStyle } from 'react-native';

export const GROWING = { fieldSizing: 'content' } as TextStyle;

export const HINT_IN_LINES = { dataSet: { hint: 'lines' } } as TextInputProps;

export function isWriting(): boolean {
  return document.activeElement?.matches('input, textarea') ?? false;
}
