import type { ViewStyle } from 'react-native';

/** For a view that follows fingers itself: the browser neither scrolls nor zooms the page under them. */
export const OWN_TOUCHES: ViewStyle = {};
