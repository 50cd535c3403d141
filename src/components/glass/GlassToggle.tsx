/*
 * Draws a switch whose knob and track colour both follow one animated number, 0 for off and 1 for
 * on. A press doesn't move anything by itself: it passes the opposite value to the owner, and the
 * spring starts when the new `value` comes back as a prop. An owner that ignores the call leaves
 * the switch where it was.
 */
import { useEffect } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { useAnimatedValue } from '../motion/useAnimatedValue';
import { useTheme } from '../theme';
import { Touchable } from '../Touchable';

interface Props {
  value: boolean;
  onChange: (value: boolean) => void;
  label?: string;
  /**
   * Shown just in the row form, so it has no effect without `label`.
   */
  sub?: string;
}

/** A switch that shows what its owner holds; with a label it is a row of a menu. */
export function GlassToggle({ value, onChange, label, sub }: Props) {
  const { primary, text, text2, isDark } = useTheme();
  // Begins at the current value, so a switch mounted as on doesn't slide there first.
  const on = useAnimatedValue(value ? 1 : 0);
  useEffect(() => {
    // The colour can't move outside the logic thread.
    const move = { toValue: value ? 1 : 0, friction: 7, tension: 120, useNativeDriver: false };
    Animated.spring(on, move).start();
  }, [on, value]);

  // Maps the shared number to positions or colours. The knob's left edge goes from 3 to 23: the
  // track is 50 wide and the knob 24, which leaves 50 - 23 - 24 = 3 on the right as well. Halfway,
  // at 0.5, it is at 13.
  const between = (outputRange: [number, number] | [string, string]) =>
    on.interpolate({ inputRange: [0, 1], outputRange: outputRange as string[] });
  const toggle = (
    <Touchable
      accessibilityRole="switch"
      label={label}
      accessibilityState={{ checked: value }}
      aria-checked={value}
      reach={6}
      onPress={() => onChange(!value)}
    >
      <Animated.View
        style={[styles.track, { backgroundColor: between([isDark ? '#3a3a3d' : '#e3e3e8', primary]) }]}
      >
        <Animated.View style={[styles.knob, { left: between([3, 23]) }]} />
      </Animated.View>
    </Touchable>
  );
  // An empty label counts as none too, and gives the bare switch for an owner that lays out its
  // own row.
  if (!label) return toggle;
  return (
    <View style={styles.row}>
      <View style={styles.texts}>
        <Text style={[styles.label, { color: text }]}>{label}</Text>
        {!!sub && <Text style={[styles.sub, { color: text2 }]}>{sub}</Text>}
      </View>
      {toggle}
    </View>
  );
}

const styles = StyleSheet.create({
  track: { width: 50, height: 30, borderRadius: 15 },
  knob: {
    position: 'absolute',
    top: 3,
    width: 24,
    height: 24,
    borderRadius: 12,
    backgroundColor: '#ffffff',
    boxShadow: '0 2px 4px rgba(0,0,0,0.25)',
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: 14, paddingVertical: 12, paddingHorizontal: 16 },
  texts: { flex: 1 },
  label: { fontSize: 15, fontWeight: '600' },
  sub: { fontSize: 12, marginTop: 2 },
});
