import { useEffect, useReducer } from 'react';
import { Animated, Easing, StyleSheet } from 'react-native';
import { usePill } from '#/components/chat/colors';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import type { AlbumRow } from '#/lib/chat/albums';
import { seenAt } from '#/lib/chat/conversation/direct';
import type { DirectChat } from '#/lib/chat/conversation/types';
import { fmtSeenAgo } from '#/lib/chat/times';
import { useStore } from '#/lib/store';
import { NATIVE } from '#/platform/motion';

interface Props {
  chat: DirectChat;
  newest: AlbumRow | undefined;
  color: string;
}

const AGES_EVERY_MS = 30_000;

/** Below the newest message, when it is the user's own: whether the other has seen it. */
export function SeenReceipt({ chat, newest, color }: Props) {
  const flies = useStore(chat.flying, (rows) => rows.length > 0);
  const at = useStore(chat, ({ head }) => seenAt(newest, head));
  const shown = at > 0 && !flies;
  const pill = usePill();
  const opacity = useAnimatedValue(0);
  const [, drawAgain] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    if (!shown) return undefined;
    const timer = setInterval(drawAgain, AGES_EVERY_MS);
    Animated.timing(opacity, {
      toValue: 1,
      duration: 160,
      easing: Easing.out(Easing.quad),
      useNativeDriver: NATIVE,
    }).start();
    return () => {
      clearInterval(timer);
      opacity.setValue(0);
    };
  }, [shown, opacity]);
  // The receipt has its room before it shows, so that the list doesn't jump.
  if (newest?.from !== 'me' && !flies) return null;
  return (
    <Animated.Text style={[styles.text, { color, opacity }, pill && [pill, styles.pill]]}>
      {shown && `Seen ${fmtSeenAgo(at)}`}
    </Animated.Text>
  );
}

const styles = StyleSheet.create({
  text: { height: 14, lineHeight: 14, fontSize: 11, fontWeight: '500', textAlign: 'right' },
  pill: { alignSelf: 'flex-end', paddingHorizontal: 6, borderRadius: 7 },
});
