/*
 * Lists the open reports as a queue of cards and opens the one that is pressed. All data and
 * actions come from the shared reports state: pulling down calls its load, and a press hands the
 * report to its open. After an escalation a banner with the result stands above the rows until it
 * is dismissed. Rows are memoised on their report object, so a change elsewhere in that state
 * leaves them alone.
 */
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { PullRefresh } from '#/platform/pullRefresh';
import { Empty } from '#/components/page/Empty';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { AdminReport } from '#/contract/admin';
import { agoText } from '#/lib/agoText';
import { memo } from '#/lib/memo';
import { contentLabel, escalationText, quoted, reasonLabel } from './labels';
import type { Reports } from './useReports';

/** The open reports, newest first as the server has them. */
export function ReportsTab({ reports, error }: { reports: Reports; error: string }) {
  // A null queue is still loading. For an empty one the list shows the load's own failure first,
  // then the general error, and only without either that nothing is waiting.
  const { queue, failure, escalation } = reports;
  // The banner is the list's header, so it scrolls with the rows and also shows when the queue is
  // empty.
  return (
    <FlatList
      data={queue ?? []}
      keyExtractor={({ id }) => id}
      contentContainerStyle={styles.list}
      refreshControl={<PullRefresh refreshing={false} onRefresh={() => void reports.load()} />}
      ListHeaderComponent={
        escalation && <Escalated text={escalationText(escalation)} onDismiss={reports.dropEscalation} />
      }
      ListEmptyComponent={<Empty loading={!queue}>{failure || error || 'Nothing in the queue.'}</Empty>}
      renderItem={({ item }) => <ReportRow report={item} onOpen={reports.open} />}
    />
  );
}

/**
 * Holds no state: it stays until onDismiss makes the caller drop the escalation.
 */
function Escalated({ text, onDismiss }: { text: string; onDismiss: () => void }) {
  const theme = useTheme();
  return (
    <View style={[styles.banner, { borderColor: theme.notify }]}>
      <Text style={[styles.bannerTitle, { color: theme.notify }]}>ESCALATED</Text>
      <Text style={[styles.bannerText, { color: theme.text }]}>{text}</Text>
      <Touchable reach={8} onPress={onDismiss} style={styles.dismiss}>
        <Text style={[styles.dismissText, { color: theme.text2 }]}>Dismiss</Text>
      </Touchable>
    </View>
  );
}

interface RowProps {
  report: AdminReport;
  /**
   * Takes the report as an argument, so one function can serve every row instead of a new one for
   * each.
   */
  onOpen: (report: AdminReport) => void;
}

/**
 * Two renders count as equal when they bear the same report object, and onOpen is not compared. A
 * row may therefore keep an older onOpen, which must not rely on values from a single render. A
 * changed report has to come as a new object, or the row stays as it was; the age text also stands
 * still until then.
 */
const ReportRow = memo(
  function ReportRow({ report, onOpen }: RowProps) {
    const theme = useTheme();
    // The copy of the content is quoted first, and the reporter's own words, in italics, only if
    // there is none. With an empty snapshot and the detail "rude", the row quotes "rude"; with
    // both empty the line is left out.
    const { snapshot, detail } = report;
    // Rows without the child_safety flag keep a transparent border, so that flagged and ordinary
    // cards have the same size.
    return (
      <Touchable
        onPress={() => onOpen(report)}
        style={[
          styles.row,
          { backgroundColor: theme.card, borderColor: report.child_safety ? theme.notify : 'transparent' },
        ]}
      >
        <View style={styles.line}>
          <Text style={[styles.reason, { color: report.child_safety ? theme.notify : theme.text }]}>
            {reasonLabel(report.reason)}
          </Text>
          <Text style={[styles.small, { color: theme.text3 }]}>{agoText(report.created_at)}</Text>
        </View>
        <Text style={[styles.text, { color: theme.text }]}>
          {`@${report.target}  ·  ${contentLabel(report)}`}
        </Text>
        <Text style={[styles.small, { color: theme.text2 }]}>
          {`by @${report.reporter}${report.target_banned ? '  ·  suspended' : ''}`}
        </Text>
        {(snapshot || detail) !== '' && (
          <Text numberOfLines={2} style={[styles.quote, { color: theme.text2 }, !snapshot && styles.own]}>
            {quoted(snapshot || detail)}
          </Text>
        )}
      </Touchable>
    );
  },
  (before, after) => before.report === after.report,
);

/**
 * The rows carry their spacing as a bottom margin, and so does the banner, which sets it off from
 * the first row.
 */
const styles = StyleSheet.create({
  list: { paddingHorizontal: 16, paddingTop: 6, paddingBottom: 40 },
  banner: {
    borderWidth: 1,
    borderRadius: 18,
    padding: 14,
    marginBottom: 12,
    backgroundColor: 'rgba(255,45,75,0.08)',
  },
  bannerTitle: { fontSize: 12, fontWeight: '800', letterSpacing: 0.6 },
  bannerText: { fontSize: 14, lineHeight: 20, marginTop: 6 },
  dismiss: { alignSelf: 'flex-start', marginTop: 10 },
  dismissText: { fontSize: 13, fontWeight: '600' },
  row: { borderWidth: 1, borderRadius: 18, padding: 14, marginBottom: 10 },
  line: { flexDirection: 'row', justifyContent: 'space-between', alignItems: 'center', gap: 10 },
  reason: { flex: 1, fontSize: 14.5, fontWeight: '700' },
  text: { fontSize: 14, marginTop: 5 },
  small: { fontSize: 12.5, marginTop: 2 },
  quote: { fontSize: 13.5, lineHeight: 19, marginTop: 7 },
  own: { fontStyle: 'italic' },
});
