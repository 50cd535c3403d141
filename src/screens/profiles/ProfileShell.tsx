import { useEffect } from 'react';
import { Animated, Easing, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BackButton } from '#/components/page/BackButton';
import { Empty } from '#/components/page/Empty';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { useTheme } from '#/components/theme';
import { useBack } from '#/lib/backLayers';
import { useProfileShell } from '#/lib/profileShell';
import { NATIVE } from '#/platform/motion';
import { useFrameSize } from '#/platform/window';

/** A light page with somebody's name, there while their profile is still being built. */
export function ProfileShell({ onBack }: { onBack: () => void }) {
  const shown = useProfileShell();
  return shown && <Placeholder name={shown.name} onBack={onBack} />;
}

function Placeholder({ name, onBack }: { name: string; onBack: () => void }) {
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const { width } = useFrameSize();
  const away = useAnimatedValue(1);
  useEffect(() => {
    const slide = { toValue: 0, duration: 220, easing: Easing.out(Easing.cubic), useNativeDriver: NATIVE };
    Animated.timing(away, slide).start();
  }, [away]);
  useBack(true, onBack);

  const translateX = away.interpolate({ inputRange: [0, 1], outputRange: [0, width] });
  return (
    <Animated.View
      style={[StyleSheet.absoluteFill, { backgroundColor: theme.bg, transform: [{ translateX }] }]}
    >
      <View style={[styles.header, { paddingTop: insets.top + 10 }]}>
        <BackButton onPress={onBack} size={36} iconSize={22} hitSlop={4} />
        <Text numberOfLines={1} style={[styles.name, { color: theme.text }]}>
          {name}
        </Text>
      </View>
      {/* The spinner stands where the profile itself has one, so that it seems to go on turning. */}
      <Empty loading />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  // Stands where the pages over the tabs have their header.
  header: { flexDirection: 'row', alignItems: 'center', gap: 4, paddingBottom: 10, paddingHorizontal: 12 },
  name: { flex: 1, fontSize: 17, fontWeight: '700' },
});
