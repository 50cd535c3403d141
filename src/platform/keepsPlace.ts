import type { ScrollViewProps } from 'react-native';

/**
 * For a list of which something is read: what comes in before it, or grows there, doesn't move it. A list that is back
 * at its start meanwhile shows what is new there.
 */
export const KEEPS_PLACE: ScrollViewProps = {
  maintainVisibleContentPosition: { minIndexForVisible: 0, autoscrollToTopThreshold: 10 },
};
