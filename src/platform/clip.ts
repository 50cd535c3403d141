import type { TextStyle, ViewStyle } from 'react-native';

/** Cuts off what reaches beyond a view. */
export const clipped: ViewStyle = { overflow: 'hidden' };

/** For centred text of several lines: the dots where it is cut stand close to its last word, and are whole. */
export const wholeDots: TextStyle = {};

/** What a scrolled view shows fades towards its edges. The phone has that from `fadingEdgeLength`, given beside it. */
export const fadeAcross: ViewStyle = {};
export const fadeDown: ViewStyle = {};

/** What lies behind a see-through field is blurred, so that only the field's own words are read. */
export const frosted: ViewStyle = {};
