import type { View } from 'react-native';

/** Tells where a view begins below its parent's top, and how high it is. */
export function placeInParent(view: View | null, tell: (y: number, height: number) => void): void {
  view?.measure((_x, y, _width, height) => tell(y, height));
}
