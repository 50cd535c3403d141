import type { TextStyle } from 'react-native';

export const GROWING = { fieldSizing: 'content' } as TextStyle;
