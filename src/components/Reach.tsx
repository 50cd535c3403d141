import { View, type Insets } from 'react-native';

/** Does what its parent's `hitSlop` does in a browser, which knows none. On a phone it changes nothing. */
export function Reach({ around }: { around: number | Insets }) {
  const {
    top = 0,
    bottom = 0,
    left = 0,
    right = 0,
  } = typeof around === 'number' ? { top: around, bottom: around, left: around, right: around } : around;
  return <View style={{ position: 'absolute', top: -top, bottom: -bottom, left: -left, right: -right }} />;
}
