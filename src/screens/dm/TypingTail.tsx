import { useEffect } from 'react';
import { Animated, Easing, StyleSheet, View } from 'react-native';
import { useChatColors } from '#/components/chat/colors';
import { useDotRise } from '#/components/chat/useDotRise';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { useTypingTail } from '#/lib/chat/typing';
import { NATIVE } from '#/platform/motion';

const HEIGHT = 40;
const COMES = { duration: 520, easing: Easing.out(Easing.cubic) };
const LEAVES = { duration: 460, easing: Easing.inOut(Easing.cubic) };

/** The other one is writing. */
export function TypingTail({ userId }: { userId: string | null | undefined }) {
  const tail = useTypingTail(userId);
  return tail === 'off' ? null : <TypingBubble leaving={tail === 'leaving'} />;
}

export function TypingBubble({ leaving }: { leaving: boolean }) {
  const { otherBubble, otherText } = useChatColors();
  const room = useAnimatedValue(0);
  const there = useAnimatedValue(0);
  useEffect(() => {
    const way = leaving ? LEAVES : COMES;
    Animated.timing(room, { toValue: leaving ? 0 : HEIGHT, ...way, useNativeDriver: false }).start();
    Animated.timing(there, { toValue: leaving ? 0 : 1, ...way, useNativeDriver: NATIVE }).start();
  }, [leaving, room, there]);
  const translateY = there.interpolate({ inputRange: [0, 1], outputRange: [14, 0] });
  const scale = there.interpolate({ inputRange: [0, 1], outputRange: [0.7, 1] });
  return (
    <Animated.View accessibilityLabel="Typing" style={[styles.room, { height: room }]}>
      <Animated.View
        style={[
          styles.bubble,
          { backgroundColor: otherBubble, opacity: there, transform: [{ translateY }, { scale }] },
        ]}
      >
        {[0, 140, 280].map((delay) => (
          <TypingDot key={delay} delay={delay} color={otherText} />
        ))}
      </Animated.View>
    </Animated.View>
  );
}

function TypingDot({ delay, color }: { delay: number; color: string }) {
  const translateY = useDotRise(delay, 620 - delay).interpolate({ inputRange: [0, 1], outputRange: [0, -5] });
  return (
    <Animated.View style={{ transform: [{ translateY }] }}>
      <View style={[styles.dot, { backgroundColor: color }]} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  room: { overflow: 'hidden', justifyContent: 'flex-end' },
  bubble: {
    alignSelf: 'flex-start',
    flexDirection: 'row',
    gap: 4,
    marginTop: 4,
    marginBottom: 6,
    paddingHorizontal: 16,
    paddingVertical: 12,
    borderRadius: 18,
    borderBottomLeftRadius: 5,
    transformOrigin: 'left bottom',
  },
  dot: { width: 6, height: 6, borderRadius: 3 },
});
