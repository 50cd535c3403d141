import { useEffect } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { Rise } from '#/components/form/Rise';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { useTheme } from '#/components/theme';
import { LOGO_FONT } from '#/lib/brand';
import { NATIVE } from '#/platform/motion';
import { BrandMark } from '#/screens/shell/Wordmark';

export function Brand({ tag }: { tag?: string }) {
  const theme = useTheme();
  const shown = useAnimatedValue(0);
  useEffect(() => {
    const spring = Animated.spring(shown, {
      toValue: 1,
      stiffness: 150,
      damping: 9,
      mass: 0.9,
      useNativeDriver: NATIVE,
    });
    spring.start();
    return () => spring.stop();
  }, [shown]);
  const mark = {
    opacity: shown.interpolate({ inputRange: [0, 0.3], outputRange: [0, 1], extrapolate: 'clamp' }),
    transform: [
      { scale: shown.interpolate({ inputRange: [0, 1], outputRange: [0.3, 1] }) },
      { rotate: shown.interpolate({ inputRange: [0, 1], outputRange: ['-14deg', '0deg'] }) },
    ],
  };
  return (
    <View style={brandStyles.block}>
      <Animated.View style={mark}>
        <BrandMark size={52} />
      </Animated.View>
      <Rise delay={200} from={14}>
        <Text style={[brandStyles.word, { color: theme.text }]}>Kivo</Text>
      </Rise>
      {tag ? (
        <Rise delay={380} from={10}>
          <Text style={[brandStyles.tag, { color: theme.text2 }]}>{tag}</Text>
        </Rise>
      ) : null}
    </View>
  );
}

export const brandStyles = StyleSheet.create({
  block: { alignItems: 'center', gap: 14, marginTop: 64, marginBottom: 48 },
  word: { fontFamily: LOGO_FONT, fontSize: 42, lineHeight: 46 },
  tag: { fontSize: 13.5, lineHeight: 20, textAlign: 'center', maxWidth: 240 },
});
