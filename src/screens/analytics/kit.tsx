import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { BRAND_B } from '#/lib/brand';
import { fmtCount, sharePercent, wholePercent } from './formats';

interface CardProps {
  title?: string;
  sub?: string;
  right?: ReactNode;
  children?: ReactNode;
}

export function Card({ title, sub, right, children }: CardProps) {
  const theme = useTheme();
  return (
    <View style={[styles.card, { backgroundColor: theme.fill, borderColor: theme.hairline }]}>
      {(title || right) && (
        <View style={styles.head}>
          <Text accessibilityRole="header" style={[styles.title, { color: theme.text }]}>
            {title}
          </Text>
          {right}
        </View>
      )}
      {sub && <Text style={[styles.sub, { color: theme.text2 }]}>{sub}</Text>}
      {children}
    </View>
  );
}

export function Stats({ children }: { children: ReactNode }) {
  return <View style={styles.stats}>{children}</View>;
}

export function Stat({ label, value, hint }: { label: string; value: string; hint?: string }) {
  const theme = useTheme();
  return (
    <View style={styles.stat}>
      <Text style={[styles.value, { color: theme.text }]}>{value}</Text>
      <Text style={[styles.label, { color: theme.text2 }]}>{label}</Text>
      {hint && <Text style={[styles.hint, { color: theme.text3 }]}>{hint}</Text>}
    </View>
  );
}

export function Muted({ children }: { children: ReactNode }) {
  const theme = useTheme();
  return <Text style={[styles.muted, { color: theme.text3 }]}>{children}</Text>;
}

export function Strong({ children }: { children: ReactNode }) {
  const theme = useTheme();
  return <Text style={[styles.strong, { color: theme.text }]}>{children}</Text>;
}

interface SharesProps<Row> {
  rows: readonly Row[];
  metric?: (row: Row) => number | null | undefined;
  fmt?: (row: Row) => string;
  sub?: (row: Row) => string;
}

/** A bar a row, as long as its part of the largest. */
export function Shares<Row extends { key?: string; label: string; pct?: number | null }>({
  rows,
  metric = (row) => row.pct,
  fmt = (row) => sharePercent(row.pct),
  sub,
}: SharesProps<Row>) {
  const theme = useTheme();
  const top = Math.max(0.0001, ...rows.map((row) => metric(row) || 0));
  return (
    <View style={styles.shares}>
      {rows.map((row) => (
        <View key={row.key ?? row.label}>
          <View style={styles.shareLine}>
            <Text style={[styles.shareLabel, { color: theme.text }]}>{row.label}</Text>
            <Text style={[styles.shareValue, { color: theme.text }]}>{fmt(row)}</Text>
          </View>
          <View style={[styles.track, { backgroundColor: theme.hairline }]}>
            <View style={[styles.filled, { width: `${Math.max(1.5, ((metric(row) || 0) / top) * 100)}%` }]} />
          </View>
          {sub && <Text style={[styles.hint, styles.shareSub, { color: theme.text3 }]}>{sub(row)}</Text>}
        </View>
      ))}
    </View>
  );
}

interface SplitProps {
  a: number | null | undefined;
  b: number | null | undefined;
  aLabel: string;
  bLabel: string;
}

export function Split({ a, b, aLabel, bLabel }: SplitProps) {
  const theme = useTheme();
  const [one, other] = [a || 0, b || 0];
  const total = one + other;
  const percent = (part: number) => (total > 0 ? wholePercent(part / total) : '—');
  const legend = (color: string, label: string, count: number) => (
    <View style={styles.legend}>
      <View style={[styles.square, { backgroundColor: color }]} />
      <Text style={[styles.legendText, { color: theme.text }]}>
        {`${label} `}
        <Text style={styles.bold}>{percent(count)}</Text>
        {` (${fmtCount(count)})`}
      </Text>
    </View>
  );
  return (
    <View style={styles.split}>
      <View style={[styles.parts, { backgroundColor: theme.hairline }]}>
        {one > 0 && <View style={{ flex: one, backgroundColor: BRAND_B }} />}
        {other > 0 && <View style={{ flex: other, backgroundColor: theme.text3 }} />}
      </View>
      <View style={styles.legends}>
        {legend(BRAND_B, aLabel, one)}
        {legend(theme.text3, bLabel, other)}
      </View>
    </View>
  );
}

interface ChipsProps<Value extends string> {
  label: string;
  options: readonly (readonly [value: Value, label: string])[];
  value: Value;
  onChange: (value: Value) => void;
}

export function Chips<Value extends string>({ label, options, value, onChange }: ChipsProps<Value>) {
  const theme = useTheme();
  return (
    <ScrollView
      horizontal
      accessibilityRole="radiogroup"
      accessibilityLabel={label}
      showsHorizontalScrollIndicator={false}
      contentContainerStyle={styles.chips}
      style={styles.chipRow}
    >
      {options.map(([option, text]) => {
        const chosen = option === value;
        return (
          <Touchable
            key={option}
            accessibilityRole="radio"
            aria-checked={chosen}
            onPress={() => onChange(option)}
            style={[
              styles.chip,
              {
                borderColor: chosen ? theme.text : theme.hairline,
                backgroundColor: chosen ? theme.text : 'transparent',
              },
            ]}
          >
            <Text style={[styles.chipText, { color: chosen ? theme.bg : theme.text }]}>{text}</Text>
          </Touchable>
        );
      })}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  card: { borderRadius: 16, borderWidth: 1, padding: 14, marginBottom: 12 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  title: { flex: 1, fontSize: 15, fontWeight: '700' },
  sub: { fontSize: 12, lineHeight: 17, marginTop: 3 },
  stats: { flexDirection: 'row', flexWrap: 'wrap', rowGap: 16, marginTop: 14 },
  stat: { width: '50%', paddingRight: 8 },
  value: { fontSize: 22, fontWeight: '900', fontVariant: ['tabular-nums'] },
  label: { fontSize: 12.5, marginTop: 2 },
  hint: { fontSize: 11, marginTop: 1 },
  muted: { fontSize: 11.5, lineHeight: 16, marginTop: 10 },
  strong: { fontSize: 13.5, fontWeight: '700', marginTop: 16 },
  shares: { gap: 10, marginTop: 12 },
  shareLine: { flexDirection: 'row', justifyContent: 'space-between', gap: 10, marginBottom: 5 },
  shareLabel: { flex: 1, fontSize: 13 },
  shareValue: { fontSize: 13, fontWeight: '700', fontVariant: ['tabular-nums'] },
  shareSub: { marginTop: 4 },
  track: { height: 8, borderRadius: 4, overflow: 'hidden' },
  filled: { height: 8, borderRadius: 4, backgroundColor: BRAND_B },
  split: { marginTop: 10 },
  parts: { flexDirection: 'row', gap: 2, height: 12, borderRadius: 6, overflow: 'hidden' },
  legends: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', gap: 6, marginTop: 8 },
  legend: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  square: { width: 9, height: 9, borderRadius: 2 },
  legendText: { fontSize: 12, fontVariant: ['tabular-nums'] },
  bold: { fontWeight: '700' },
  chipRow: { marginHorizontal: -14, marginTop: 12 },
  chips: { gap: 8, paddingHorizontal: 14 },
  chip: { borderWidth: 1, borderRadius: 16, paddingHorizontal: 13, paddingVertical: 6 },
  chipText: { fontSize: 12.5, fontWeight: '600' },
});
