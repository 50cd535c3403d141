import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { isWithin } from '#/lib/isWithin';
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

/** By user id: when the user pressed what takes a row away. */
const sentAway = new Map<string, number>();
/** Whoever leaves later than that leaves by surprise. */
const EXPECTED_MS = 400;

/** This person's row goes by the user's own press: they know that the others move up. */
export const sendsAway = ({ user_id }: Row) => void sentAway.set(user_id, Date.now());

interface Row {
  user_id: string;
}

/**
 * For the `contentContainerStyle` of a list whose rows act on people: when others take their places, a tap was aimed at
 * whoever stood there before, and presses nothing. The list scrolls all the same, and rows that come or go at its end move
 * none. What changes with the `query` is what the user wants. Beneath a search field `keyboardShouldPersistTaps` is
 * 'always' meanwhile: such a tap would close the keyboard.
 */
export function useAim(people: readonly Row[] | null | undefined, query = '') {
  const order = (people ?? []).map(({ user_id }) => user_id);
  const [held, setHeld] = useState({ order, query, moves: 0 });
  if (query !== held.query || order.join(' ') !== held.order.join(' ')) {
    const isMove = query === held.query && isReordered(held.order.filter(stays), order.filter(stays));
    setHeld({ order, query, moves: held.moves + Number(isMove) });
  }
  const { moves } = held;
  const [seen, setSeen] = useState(0);
  useEffect(() => {
    const timer = setTimeout(() => setSeen(moves), SEEN_MS);
    return () => clearTimeout(timer);
  }, [moves]);
  return moves !== seen && styles.unseen;
}

const stays = (userId: string) => !isWithin(EXPECTED_MS, sentAway.get(userId));
const isReordered = (before: string[], now: string[]) =>
  before.some((userId, place) => place < now.length && now[place] !== userId);

const styles = StyleSheet.create({
  shield: { ...StyleSheet.absoluteFill, zIndex: 1000, elevation: 1000 },
  unseen: { pointerEvents: 'none' },
});
