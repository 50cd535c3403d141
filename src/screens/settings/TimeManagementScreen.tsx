import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Empty } from '#/components/page/Empty';
import { Panel } from '#/components/page/Panel';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { UsageDay, UsageSummary } from '#/contract/services';
import { localDay } from '#/lib/localDay';
import { loadSurely } from '#/lib/serverBack';
import type { Session } from '#/sessionStore';
import { social } from '#/social';
import { averageLabel, barHeight, durationText, weekdayOf } from './timeTexts';

interface Props {
  open: boolean;
  onClose: () => void;
  session: Session;
}

/** How long the app was open: today, on average, and on each of the last seven days. */
export function TimeManagementScreen({ open, onClose, session: { token } }: Props) {
  const theme = useTheme();
  const summary = useSummary(open, token);
  return (
    <Panel open={open} title="Time management" onBack={onClose}>
      {summary ? (
        <ScrollView contentContainerStyle={styles.page}>
          <View style={styles.tiles}>
            <Tile label="Today" seconds={summary.today_seconds} />
            <Tile label={averageLabel(summary)} seconds={summary.week_avg_seconds} />
          </View>
          <Text accessibilityRole="header" style={[styles.heading, { color: theme.text3 }]}>
            Last 7 days
          </Text>
          <Week key={token} days={summary.days} />
          <Text style={[styles.note, { color: theme.text3 }]}>
            {
              "Counted from when Kivo is actually open and in the foreground on your phone — time with the app backgrounded or the phone locked isn't included."
            }
          </Text>
        </ScrollView>
      ) : (
        <Empty loading />
      )}
    </Panel>
  );
}

/** null until this opening's answer is there. */
function useSummary(open: boolean, token: string): UsageSummary | null {
  const [summary, setSummary] = useState<UsageSummary | null>(null);
  useEffect(() => {
    if (!open || !token) return undefined;
    const stop = loadSurely(() => social.usageSummary(token, localDay()), setSummary);
    return () => {
      stop();
      setSummary(null);
    };
  }, [open, token]);
  return summary;
}

function Tile({ label, seconds }: { label: string; seconds: number }) {
  const theme = useTheme();
  return (
    <View style={[styles.tile, { backgroundColor: theme.card }]}>
      <Text style={[styles.tileLabel, { color: theme.text2 }]}>{label}</Text>
      <Text style={[styles.tileValue, { color: theme.text }]}>{durationText(seconds)}</Text>
    </View>
  );
}

function Week({ days }: { days: UsageDay[] }) {
  const theme = useTheme();
  const [selected, setSelected] = useState<string | null>(null);
  const chosen = days.find(({ day }) => day === selected);
  const today = days.at(-1)?.day;
  return (
    <>
      <Text accessibilityLiveRegion="polite" style={[styles.line, { color: theme.text2 }]}>
        {chosen ? `${weekdayOf(chosen.day)} · ${durationText(chosen.seconds)}` : 'Tap a bar to see that day'}
      </Text>
      <View style={styles.bars}>
        {days.map(({ day, seconds }) => {
          const isChosen = day === selected;
          const stands = isChosen || day === today;
          return (
            <Touchable
              key={day}
              label={`${weekdayOf(day)}, ${durationText(seconds)}`}
              aria-selected={isChosen}
              onPress={() => setSelected(isChosen ? null : day)}
              style={styles.day}
            >
              <View style={styles.column}>
                {isChosen && (
                  <Text numberOfLines={1} style={[styles.above, { color: theme.text }]}>
                    {durationText(seconds)}
                  </Text>
                )}
                <View
                  style={[
                    styles.bar,
                    { height: barHeight(seconds, days) },
                    { backgroundColor: stands ? theme.primary : theme.fillPress },
                    selected !== null && !isChosen && styles.dimmed,
                  ]}
                />
              </View>
              <Text
                style={
                  stands
                    ? [styles.letter, styles.bold, { color: theme.text }]
                    : [styles.letter, { color: theme.text2 }]
                }
              >
                {weekdayOf(day).charAt(0)}
              </Text>
            </Touchable>
          );
        })}
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  page: { padding: 16, paddingBottom: 40 },
  tiles: { flexDirection: 'row', gap: 12 },
  tile: { flex: 1, borderRadius: 18, padding: 16, justifyContent: 'space-between', gap: 8 },
  tileLabel: { fontSize: 13 },
  tileValue: { fontSize: 24, fontWeight: '800', letterSpacing: -0.3 },
  heading: {
    fontSize: 12,
    fontWeight: '700',
    letterSpacing: 0.8,
    textTransform: 'uppercase',
    marginTop: 28,
  },
  line: { fontSize: 14, marginTop: 8 },
  bars: { flexDirection: 'row', marginTop: 12 },
  day: { flex: 1, alignItems: 'center', gap: 8 },
  column: { height: 136, width: '100%', alignItems: 'center', justifyContent: 'flex-end' },
  above: { fontSize: 10.5, fontWeight: '700', marginBottom: 5 },
  bar: { width: 22, borderRadius: 7 },
  dimmed: { opacity: 0.55 },
  letter: { fontSize: 12 },
  bold: { fontWeight: '700' },
  note: { fontSize: 12, lineHeight: 18, marginTop: 28 },
});
