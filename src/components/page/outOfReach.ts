import type { ViewProps } from 'react-native';

/**
 * For a view that lies beneath something or has left the screen: readers pass over it, and in a browser so does the
 * Tab key. Otherwise Enter would go on pressing the button that opened what is in front.
 */
export function outOfReach(away: boolean): ViewProps {
  // A phone gives a hidden view one of its own. Without this it had none before, and what is inside would
  // leave the window for a moment: videos blink then, and fields lose the keyboard.
  return { 'aria-hidden': away, inert: away, collapsable: false } as ViewProps;
}
