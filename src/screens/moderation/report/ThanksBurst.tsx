import { useEffect } from 'react';
import { Animated, Easing, StyleSheet, Text, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { NATIVE } from '#/platform/motion';

const EASE = Easing.out(Easing.cubic);

/** In place of the form once the report is on its way. */
export function ThanksBurst({ name, onOk }: { name: string; onOk: () => void }) {
  const theme = useTheme();
  const [badge, ring, texts] = [useAnimatedValue(0), useAnimatedValue(0), useAnimatedValue(0)];
  useEffect(() => {
    const timed = (value: Animated.Value, duration: number, delay = 0) =>
      Animated.timing(value, { toValue: 1, duration, delay, easing: EASE, useNativeDriver: NATIVE });
    const show = Animated.parallel([
      Animated.spring(badge, { toValue: 1, friction: 4, tension: 120, useNativeDriver: NATIVE }),
      timed(ring, 800),
      timed(texts, 450, 250),
    ]);
    show.start();
    return () => show.stop();
  }, [badge, ring, texts]);
  const ringStyle = {
    opacity: ring.interpolate({ inputRange: [0, 1], outputRange: [0.7, 0] }),
    transform: [{ scale: ring.interpolate({ inputRange: [0, 1], outputRange: [1, 1.6] }) }],
  };
  const rise = texts.interpolate({ inputRange: [0, 1], outputRange: [16, 0] });
  return (
    <View style={styles.page}>
      <View>
        <Animated.View style={[styles.badge, styles.ring, { borderColor: theme.primary }, ringStyle]} />
        <Animated.View
          style={[styles.badge, { backgroundColor: theme.primary, transform: [{ scale: badge }] }]}
        >
          <Icon name="check" size={36} strokeWidth={2.6} color="#ffffff" />
        </Animated.View>
      </View>
      <Animated.View style={[styles.texts, { opacity: texts, transform: [{ translateY: rise }] }]}>
        <Text accessibilityRole="header" style={[styles.title, { color: theme.text }]}>
          Reported
        </Text>
        <Text style={[styles.text, { color: theme.text2 }]}>
          {`Thanks for letting us know. Our team will review this. We won't tell ${name || 'this person'} who reported them.`}
        </Text>
        <Touchable onPress={onOk} style={[styles.ok, { backgroundColor: theme.fill }]}>
          <Text style={[styles.okText, { color: theme.text }]}>OK</Text>
        </Touchable>
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 32, paddingBottom: 96 },
  badge: { width: 72, height: 72, borderRadius: 36, alignItems: 'center', justifyContent: 'center' },
  ring: { position: 'absolute', borderWidth: 3 },
  texts: { alignItems: 'center', marginTop: 26 },
  title: { fontSize: 22, fontWeight: '800' },
  text: { fontSize: 14.5, lineHeight: 21, textAlign: 'center', marginTop: 10, maxWidth: 300 },
  ok: { borderRadius: 24, paddingHorizontal: 44, paddingVertical: 13, marginTop: 26 },
  okText: { fontSize: 15.5, fontWeight: '700' },
});
