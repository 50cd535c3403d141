import type { ViewStyle } from 'react-native';

/** For `useNativeDriver`: animations that can, run outside the logic thread. */
export const NATIVE = true;

/** For what a scroll view holds: a browser paints all of it ahead then, not piece by piece while it scrolls. */
export const PAINTED_AHEAD: ViewStyle = {};
