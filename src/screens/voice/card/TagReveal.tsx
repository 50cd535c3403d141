import { useState } from 'react';
import { Animated, Easing, StyleSheet, Text } from 'react-native';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { useOnSwitch } from '#/components/useOnSwitch';
import { useTheme } from '#/components/theme';
import { NATIVE } from '#/platform/motion';

/** A post's hashtags, there once its caption was pressed. */
export function TagReveal({ tags, open }: { tags: string[]; open: boolean }) {
  const { link } = useTheme();
  const shown = useAnimatedValue(0);
  const [mounted, setMounted] = useState(false);
  if (open && !mounted) setMounted(true);
  useOnSwitch(open, () => {
    const run = open
      ? { toValue: 1, duration: 240, easing: Easing.out(Easing.cubic) }
      : { toValue: 0, duration: 180, easing: Easing.in(Easing.cubic) };
    Animated.timing(shown, { ...run, useNativeDriver: NATIVE }).start(
      ({ finished }) => finished && !open && setMounted(false),
    );
  });
  if (!mounted) return null;
  const translateY = shown.interpolate({ inputRange: [0, 1], outputRange: [16, 0] });
  return (
    <Animated.View style={{ opacity: shown, transform: [{ translateY }] }}>
      <Text style={[styles.tags, { color: link }]}>{tags.map((tag) => `#${tag} `).join('')}</Text>
    </Animated.View>
  );
}

const styles = StyleSheet.create({ tags: { fontSize: 14, lineHeight: 20, marginTop: 2 } });
