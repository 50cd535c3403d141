import { useEffect, useRef, useState } from 'react';
import { Animated, Easing, StyleSheet, Text } from 'react-native';
import type { MessageLikes } from '#/contract/chat';
import { HEART } from '#/lib/chat/likes';
import { memo } from '#/lib/memo';
import { NATIVE } from '#/platform/motion';
import { HeartGradient } from '../icons/HeartGradient';
import { useAnimatedValue } from '../motion/useAnimatedValue';
import { useEver } from '../useEver';
import { useTheme } from '../theme';
import { Touchable } from '../Touchable';
import { useChatColors } from './colors';

interface Props {
  likes: MessageLikes | null | undefined;
  mine: boolean;
  onPress: () => void;
  /** From the bubble's edge. */
  inset?: number;
}

const MOST_EMOJIS = 3;

/** The pill of hearts and reactions over a bubble's lower edge. */
export const LikeBadge = memo(function LikeBadge(props: Props) {
  const count = props.likes?.count ?? 0;
  const [countAtFirst] = useState(count);
  return useEver(count > 0) ? <Badge {...props} before={countAtFirst} /> : null;
});

/** `before`: how many there were when the message was drawn first. */
function Badge({ likes, mine, onPress, inset = 8, before }: Props & { before: number }) {
  const theme = useTheme();
  const { edge } = useChatColors();
  const count = likes?.count ?? 0;
  // The badge leaves with the reactions that it had.
  const [shown, setShown] = useState(count > 0 ? likes : null);
  if (count > 0 && likes !== shown) setShown(likes);
  const { there, bump } = useBadgeMotion(count, before, () => setShown(null));
  if (!shown) return null;

  const emojis = shown.emojis?.length ? shown.emojis : [HEART];
  const opacity = there.interpolate({ inputRange: [0, 1], outputRange: [0, 1], extrapolate: 'clamp' });
  const translateY = there.interpolate({ inputRange: [0, 1], outputRange: [-9, 0] });
  const scale = Animated.multiply(there.interpolate({ inputRange: [0, 1], outputRange: [0.4, 1] }), bump);
  return (
    <Animated.View
      style={[
        styles.place,
        mine ? [styles.right, { marginRight: inset }] : [styles.left, { marginLeft: inset }],
        { opacity, transform: [{ translateY }, { scale }] },
      ]}
    >
      <Touchable
        label={`${shown.count} ${shown.count === 1 ? 'reaction' : 'reactions'}`}
        reach={8}
        onPress={onPress}
        style={[styles.pill, { backgroundColor: theme.card, borderColor: edge }]}
      >
        {emojis.every((emoji) => emoji === HEART) ? (
          <HeartGradient size={13} filled />
        ) : (
          <Text style={styles.emojis}>{emojis.slice(0, MOST_EMOJIS).join('')}</Text>
        )}
        {shown.count > 1 && <Text style={[styles.count, { color: theme.text2 }]}>{shown.count}</Text>}
      </Touchable>
    </Animated.View>
  );
}

/** Springs in with the first reaction, nods at each further one and shrinks away after the last. */
function useBadgeMotion(count: number, atFirst: number, onGone: () => void) {
  const there = useAnimatedValue(atFirst > 0 ? 1 : 0);
  const bump = useAnimatedValue(1);
  const before = useRef(atFirst);
  const gone = useRef(onGone);
  useEffect(() => {
    gone.current = onGone;
  });
  useEffect(() => {
    const last = before.current;
    before.current = count;
    if (last === count) return;
    const spring = (value: Animated.Value, from: number, friction: number, tension: number) => {
      value.setValue(from);
      Animated.spring(value, { toValue: 1, friction, tension, useNativeDriver: NATIVE }).start();
    };
    if (last === 0) spring(there, 0, 6, 230);
    else if (count > 0) spring(bump, 0.82, 4, 240);
    else {
      Animated.timing(there, {
        toValue: 0,
        duration: 130,
        easing: Easing.in(Easing.quad),
        useNativeDriver: NATIVE,
      }).start(({ finished }) => finished && gone.current());
    }
  }, [count, there, bump]);
  return { there, bump };
}

const styles = StyleSheet.create({
  place: { marginTop: -13, marginBottom: 6, zIndex: 2 },
  right: { alignSelf: 'flex-end', transformOrigin: 'right top' },
  left: { alignSelf: 'flex-start', transformOrigin: 'left top' },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 3,
    height: 22,
    minWidth: 24,
    borderRadius: 11,
    borderWidth: 2,
    paddingHorizontal: 4,
    boxShadow: '0 1px 3px rgba(0,0,0,0.16)',
  },
  emojis: { fontSize: 13, lineHeight: 17 },
  count: { fontSize: 11.5, fontWeight: '700' },
});
