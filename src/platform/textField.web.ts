import type { TextStyle } from 'react-native';

export const GROWING = { fieldSizing: 'content' } as TextStyle;

export function isWriting(): boolean {
  return document.activeElement?.matches('input, textarea') ?? false;
}
