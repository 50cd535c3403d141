import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { keepsWriting } from '#/platform/focus';
import { useAfter } from './useAfter';

/** People need so long to see that something has changed, and to hold back the finger. */
const SEEN_MS = 500;
/** So long a layer slides in or out. */
const SLIDES_MS = 250;

/**
 * Lies over what has come or gone by itself, and `slides` if it does: whoever taps now has aimed at what was there before.
 */
export function AimShield({ slides = false }) {
  return !useAfter(SEEN_MS + (slides ? SLIDES_MS : 0)) && <View {...keepsWriting} style={styles.shield} />;
}

/**
 * For the `contentContainerStyle` of a list whose rows act on people: when others take their places, a tap was aimed at
 * whoever stood there before, and presses nothing. The list scrolls all the same, and rows that come or go at its end move none.
 * Beneath a search field `keyboardShouldPersistTaps` is 'always' meanwhile: such a tap would close the keyboard.
 */
export function useAim(people: readonly { user_id: string }[] | null | undefined) {
  const order = (people ?? []).map(({ user_id }) => `${user_id} `).join('');
  const [held, setHeld] = useState({ order, moves: 0 });
  if (order !== held.order) {
    const isMove = !order.startsWith(held.order) && !held.order.startsWith(order);
    setHeld({ order, moves: held.moves + Number(isMove) });
  }
  const { moves } = held;
  const [seen, setSeen] = useState(0);
  useEffect(() => {
    const timer = setTimeout(() => setSeen(moves), SEEN_MS);
    return () => clearTimeout(timer);
  }, [moves]);
  return moves !== seen && styles.unseen;
}

const styles = StyleSheet.create({
  shield: { ...StyleSheet.absoluteFill, zIndex: 1000, elevation: 1000 },
  unseen: { pointerEvents: 'none' },
});
