import { useEffect, useRef } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { UserNote } from '#/contract/notes';
import { NATIVE } from '#/platform/motion';

type Mode = UserNote['kind'];

const W = 36;
const H = 34;
const AROUND = 3;
const MODES = [
  { mode: 'text', label: 'Text' },
  { mode: 'voice', label: 'Voice' },
] as const;
const LEADING = { stiffness: 520, damping: 17, mass: 0.8 };
const TRAILING = { stiffness: 210, damping: 19, mass: 1 };

/** Text or voice. The mark between them stretches to its goal and catches up. */
export function ModePill({ value, onChange }: { value: Mode; onChange: (mode: Mode) => void }) {
  const theme = useTheme();
  const index = value === 'text' ? 0 : 1;
  const rest = AROUND + W * index;
  const left = useAnimatedValue(rest);
  const right = useAnimatedValue(rest + W);
  const last = useRef(index);
  useEffect(() => {
    const before = last.current;
    if (before === index) return;
    last.current = index;
    const [leftWay, rightWay] = index > before ? [TRAILING, LEADING] : [LEADING, TRAILING];
    const move = Animated.parallel([
      Animated.spring(left, { toValue: rest, ...leftWay, useNativeDriver: NATIVE }),
      Animated.spring(right, { toValue: rest + W, ...rightWay, useNativeDriver: NATIVE }),
    ]);
    move.start();
  }, [index, left, rest, right]);

  const span = Animated.subtract(right, left);
  const scaleY = span.interpolate({ inputRange: [W, W * 1.8], outputRange: [1, 0.8], extrapolate: 'clamp' });
  const centre = Animated.divide(Animated.add(left, right), 2);
  const place = [{ translateX: Animated.subtract(centre, W / 2) }, { scaleX: Animated.divide(span, W) }, { scaleY }]; // prettier-ignore
  return (
    <View
      accessibilityRole="radiogroup"
      accessibilityLabel="Kind of note"
      style={[styles.pill, { backgroundColor: theme.card }]}
    >
      <Animated.View style={[styles.mark, { backgroundColor: theme.text, transform: place }]} />
      {MODES.map(({ mode, label }) => {
        const color = mode === value ? theme.bg : theme.text2;
        return (
          <Touchable
            key={mode}
            accessibilityRole="radio"
            aria-checked={mode === value}
            label={label}
            onPress={() => onChange(mode)}
            style={styles.button}
          >
            {mode === 'text' ? (
              <Text style={[styles.letter, { color }]}>T</Text>
            ) : (
              <Icon name="mic" size={17} color={color} />
            )}
          </Touchable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  pill: { flexDirection: 'row', padding: AROUND, borderRadius: H / 2 + AROUND },
  mark: { position: 'absolute', left: 0, top: AROUND, width: W, height: H, borderRadius: H / 2 },
  button: { width: W, height: H, alignItems: 'center', justifyContent: 'center' },
  letter: { fontSize: 16, fontWeight: '800' },
});
