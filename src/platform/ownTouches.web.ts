import type { ViewStyle } from 'react-native';

// A browser's style that React Native's types don't know.
export const OWN_TOUCHES = { touchAction: 'none' } as ViewStyle;
