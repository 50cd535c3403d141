import { useRef } from 'react';
import { Animated, Pressable, StyleSheet, Text } from 'react-native';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import type { ThemePalette } from '#/components/theme';
import { useOnSwitch } from '#/components/useOnSwitch';
import { NATIVE } from '#/platform/motion';

interface Props {
  label: string;
  on: boolean;
  /** Can't be chosen at the moment. */
  dim: boolean;
  onPress: () => void;
  t: ThemePalette;
}

export function TopicChip({ label, on, dim, onPress, t }: Props) {
  const scale = useAnimatedValue(1);
  const popping = useRef<Animated.CompositeAnimation>(null);
  useOnSwitch(on, () => {
    if (!on) return;
    popping.current?.stop();
    scale.setValue(0.86);
    popping.current = Animated.spring(scale, {
      toValue: 1,
      friction: 3.6,
      tension: 210,
      useNativeDriver: NATIVE,
    });
    popping.current.start();
  });
  return (
    <Animated.View style={{ transform: [{ scale }], opacity: dim ? 0.38 : 1 }}>
      <Pressable
        accessibilityRole="checkbox"
        accessibilityState={{ checked: on, disabled: dim }}
        aria-checked={on}
        disabled={dim}
        onPress={onPress}
        style={({ pressed }) => [
          styles.chip,
          on
            ? { borderColor: t.primary, backgroundColor: 'rgba(255,122,77,0.14)' }
            : { borderColor: t.hairline, backgroundColor: pressed ? t.fill : 'transparent' },
        ]}
      >
        <Text style={[styles.label, { color: on ? t.primary : t.text, fontWeight: on ? '600' : '400' }]}>
          {label}
        </Text>
      </Pressable>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  chip: { height: 34, paddingHorizontal: 14, borderRadius: 17, borderWidth: 1, justifyContent: 'center' },
  label: { fontSize: 13.5 },
});
