import type { ViewStyle } from 'react-native';

/** A browser scrolls even hidden overflow to show a focused field, and would push the app aside for one that slides in. */
export const clipped = { overflow: 'clip' } as unknown as ViewStyle;
