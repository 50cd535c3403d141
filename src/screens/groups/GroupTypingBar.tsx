import { Animated, StyleSheet, Text, View } from 'react-native';
import { usePill } from '#/components/chat/colors';
import { useDotRise } from '#/components/chat/useDotRise';
import { useTheme } from '#/components/theme';
import { useGroupTypers } from '#/lib/chat/typing';
import { fromLeft } from '#/lib/fromLeft';

/** Who is writing, above the composer. */
export function GroupTypingBar({ groupId }: { groupId: string }) {
  const { text2 } = useTheme();
  const pill = usePill();
  const names = useGroupTypers(groupId);
  if (names.length === 0) return null;
  const color = pill?.color ?? text2;
  return (
    <View
      aria-live="polite"
      style={[styles.row, pill && [styles.pill, { backgroundColor: pill.backgroundColor }]]}
    >
      <TypingDots color={color} />
      <Text numberOfLines={1} style={[styles.text, { color }]}>
        {fromLeft(typingText(names))}
      </Text>
    </View>
  );
}

export function typingText([one = '', other, ...more]: string[]): string {
  if (!other) return `${one} is typing`;
  return more.length > 0
    ? `${one}, ${other} and ${more.length} more are typing`
    : `${one} and ${other} are typing`;
}

export function TypingDots({ color }: { color: string }) {
  return (
    <View style={styles.dots}>
      {[0, 1, 2].map((index) => (
        <Dot key={index} index={index} color={color} />
      ))}
    </View>
  );
}

const APART_MS = 140;

function Dot({ index, color }: { index: number; color: string }) {
  const lift = useDotRise(index * APART_MS, (2 - index) * APART_MS + 200);
  const opacity = lift.interpolate({ inputRange: [0, 1], outputRange: [0.45, 1] });
  const translateY = lift.interpolate({ inputRange: [0, 1], outputRange: [0, -4] });
  return (
    <Animated.View style={[styles.dot, { backgroundColor: color, opacity, transform: [{ translateY }] }]} />
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 18, paddingVertical: 4 },
  // On scenes and photos.
  pill: { alignSelf: 'flex-start', maxWidth: '94%', marginLeft: 10, paddingHorizontal: 10, borderRadius: 12 },
  text: { flexShrink: 1, fontSize: 12.5, fontWeight: '500' },
  dots: { flexDirection: 'row', alignItems: 'center', gap: 4, height: 14 },
  dot: { width: 6, height: 6, borderRadius: 3 },
});
