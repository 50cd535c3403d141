import type { View } from 'react-native';

/** `measure` adds up the places of everything around the view, hundreds of questions for a row of a list. */
export function placeInParent(view: View | null, tell: (y: number, height: number) => void): void {
  const element = view as unknown as HTMLElement | null;
  if (element) tell(element.offsetTop, element.offsetHeight);
}
