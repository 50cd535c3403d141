import type { ViewStyle } from 'react-native';

/** Cuts off what reaches beyond a view. */
export const clipped: ViewStyle = { overflow: 'hidden' };

/** What a scrolled view shows fades towards its edges. The phone has that from `fadingEdgeLength`, given beside it. */
export const fadeAcross: ViewStyle = {};
export const fadeDown: ViewStyle = {};

/** What lies behind a see-through field is blurred, so that only the field's own words are read. */
export const frosted: ViewStyle = {};
