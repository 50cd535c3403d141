import { StyleSheet, Text, View } from 'react-native';
import { useTheme } from '#/components/theme';
import { passwordStrength } from './passwordStrength';

const COLORS = ['#ff2d4b', '#ff2d4b', '#ff7a4d', '#f5a623', '#12a150'];
const BARS = [0, 1, 2, 3];

export function StrengthMeter({ password }: { password: string }) {
  const theme = useTheme();
  const { score, label } = passwordStrength(password);
  const color = COLORS[score];
  const lit = password ? Math.max(1, score) : 0;
  return (
    <View style={styles.meter}>
      <View style={styles.bars}>
        {BARS.map((bar) => (
          <View key={bar} style={[styles.bar, { backgroundColor: bar < lit ? color : theme.hairline }]} />
        ))}
      </View>
      <View style={styles.line}>
        <Text
          accessibilityLiveRegion="polite"
          style={[styles.label, { color: password ? color : theme.text2 }]}
        >
          {label || ' '}
        </Text>
        {password !== '' && password.length < 8 && (
          <Text style={[styles.advice, { color: theme.text2 }]}>use 8+ characters</Text>
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  meter: { marginTop: 4, marginHorizontal: 2 },
  bars: { flexDirection: 'row', gap: 5 },
  bar: { flex: 1, height: 4, borderRadius: 2 },
  line: { flexDirection: 'row', justifyContent: 'space-between', marginTop: 6 },
  label: { fontSize: 11.5, fontWeight: '600' },
  advice: { fontSize: 11.5 },
});
