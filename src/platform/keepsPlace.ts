import type { ScrollViewProps } from 'react-native';

/**
 * For a list that somebody reads: rows that come in or grow above don't move what they see. At its start the list shows
 * what is new there.
 */
export const KEEPS_PLACE: ScrollViewProps = {
  maintainVisibleContentPosition: { minIndexForVisible: 0, autoscrollToTopThreshold: 10 },
};
