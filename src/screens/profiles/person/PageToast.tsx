import { useEffect, useEffectEvent } from 'react';
import { Animated, StyleSheet, Text } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Icon } from '#/components/icons/Icon';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { NATIVE } from '#/platform/motion';

interface Props {
  text: string;
  onGone: () => void;
}

const GONE_MS = 2_100;
const LEAVE_MS = 220;

/** What came of a tap in this profile; it goes with the profile. Each text is drawn with a key of its own. */
export function PageToast({ text, onGone }: Props) {
  const { bottom } = useSafeAreaInsets();
  const there = useAnimatedValue(0);
  const staying = useAnimatedValue(1);
  const gone = useEffectEvent(onGone);
  useEffect(() => {
    const rise = { toValue: 1, bounciness: 8, speed: 16, useNativeDriver: NATIVE };
    const leave = { toValue: 0, duration: LEAVE_MS, useNativeDriver: NATIVE };
    const run = Animated.parallel([
      Animated.spring(there, rise),
      Animated.sequence([Animated.delay(GONE_MS - LEAVE_MS), Animated.timing(staying, leave)]),
    ]);
    run.start();
    const timer = setTimeout(() => gone(), GONE_MS);
    return () => {
      run.stop();
      clearTimeout(timer);
    };
  }, [there, staying]);
  const translateY = there.interpolate({ inputRange: [0, 1], outputRange: [14, 0] });
  return (
    <Animated.View
      aria-live="polite"
      style={[
        styles.pill,
        { bottom: bottom + 26, opacity: Animated.multiply(there, staying), transform: [{ translateY }] },
      ]}
    >
      <Icon name="check" size={16} color="#ffffff" strokeWidth={2.4} />
      <Text style={styles.text}>{text}</Text>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  pill: {
    position: 'absolute',
    alignSelf: 'center',
    maxWidth: '86%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    borderRadius: 22,
    paddingHorizontal: 16,
    paddingVertical: 11,
    backgroundColor: 'rgba(24,24,28,0.96)',
    pointerEvents: 'none',
  },
  text: { flexShrink: 1, color: '#ffffff', fontSize: 14, fontWeight: '600' },
});
