import { useEffect } from 'react';
import { Animated, Easing, StyleSheet, View } from 'react-native';
import { useChatColors } from '#/components/chat/colors';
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
  const rise = useAnimatedValue(0);
  useEffect(() => {
    const move = (toValue: number, easing: (value: number) => number) =>
      Animated.timing(rise, { toValue, duration: 330, easing, useNativeDriver: NATIVE });
    const run = Animated.loop(
      Animated.sequence([
        Animated.delay(delay),
        move(-5, Easing.out(Easing.quad)),
        move(0, Easing.in(Easing.quad)),
        Animated.delay(620 - delay),
      ]),
    );
    run.start();
    return () => run.stop();
  }, [delay, rise]);
  return (
    <Animated.View style={{ transform: [{ translateY: rise }] }}>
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
