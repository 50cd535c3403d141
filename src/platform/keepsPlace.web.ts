import type { ScrollViewProps } from 'react-native';

/** The browser does it by itself. */
export const KEEPS_PLACE: ScrollViewProps = {};
