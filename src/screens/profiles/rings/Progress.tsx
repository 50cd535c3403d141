import { LinearGradient } from 'expo-linear-gradient';
import { useEffect } from 'react';
import { Animated, Easing, StyleSheet, Text, View } from 'react-native';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { useTheme } from '#/components/theme';
import type { RingsState } from '#/contract/rings';
import { BRAND_LINE } from '#/lib/brand';
import { fmtInvites } from '#/shared/rings';

/** How far it is to the next ring. */
export function Progress({ state }: { state: RingsState }) {
  const theme = useTheme();
  const { next, rings, active_invites: active = 0, pending_invites: pending = 0 } = state;
  const base = rings.findLast((ring) => ring.unlocked)?.need ?? 0;
  const part = next ? Math.min(1, Math.max(0, (active - base) / (next.need - base))) : 1;
  const left = next ? next.need - active : 0;
  const goal = next
    ? `${left} more active ${left === 1 ? 'friend' : 'friends'} to unlock ${next.name}.`
    : 'You have unlocked every kivo. Wear the one you love most.';
  const waiting =
    pending > 0
      ? `  ${pending} ${pending === 1 ? 'friend has' : 'friends have'} joined but not started yet.`
      : '';
  return (
    <View style={[styles.card, { backgroundColor: theme.card }]}>
      <View style={styles.line}>
        <Text style={[styles.bold, { color: theme.text }]}>
          {fmtInvites(active)} active {active === 1 ? 'invite' : 'invites'}
        </Text>
        <Text style={[styles.goal, { color: theme.text2 }]}>
          {next ? `${fmtInvites(next.need)} for ${next.name}` : 'Every kivo unlocked'}
        </Text>
      </View>
      <ProgressBar part={part} />
      <Text style={[styles.text, { color: theme.text2 }]}>
        {goal}
        {waiting}
      </Text>
    </View>
  );
}

function ProgressBar({ part }: { part: number }) {
  const { fill } = useTheme();
  const filled = useAnimatedValue(0);
  useEffect(() => {
    const grow = { toValue: part, duration: 900, easing: Easing.out(Easing.cubic), useNativeDriver: false };
    Animated.timing(filled, grow).start();
  }, [filled, part]);
  const width = filled.interpolate({ inputRange: [0, 1], outputRange: ['0%', '100%'] });
  return (
    <View style={[styles.track, { backgroundColor: fill }]}>
      <Animated.View style={[styles.filled, { width }]}>
        <LinearGradient
          colors={BRAND_LINE}
          start={{ x: 0, y: 0 }}
          end={{ x: 1, y: 0 }}
          style={StyleSheet.absoluteFill}
        />
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { borderRadius: 18, padding: 16, gap: 10 },
  line: { flexDirection: 'row', justifyContent: 'space-between', gap: 10 },
  bold: { fontSize: 14.5, fontWeight: '700' },
  goal: { fontSize: 13 },
  track: { height: 10, borderRadius: 5, overflow: 'hidden' },
  filled: { height: 10, borderRadius: 5, overflow: 'hidden' },
  text: { fontSize: 13.5, lineHeight: 19 },
});
