import type { ViewProps } from 'react-native';

/**
 * For a view that lies beneath something or has left the screen: readers pass over it, and in a browser so does the
 * Tab key. Otherwise Enter would go on pressing the button that opened what is in front.
 */
export function outOfReach(away: boolean): ViewProps {
  return { 'aria-hidden': away, inert: away } as ViewProps;
}
