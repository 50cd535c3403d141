/*
 * Shows a single report with what was reported, the screenshots and the measures an administrator
 * can take. The head is drawn at once from the report in the queue, while the rest waits for the
 * detail that the shared reports state loads. Measures against the content or the account go
 * through openAdminActions, most of them with a callback that brings the reports state up to date.
 * Dismissing and escalating are only asked for here, through onAsk, and carried out by the caller.
 * While the reports state is busy, none of these can be begun.
 */
import { ActivityIndicator, ScrollView, StyleSheet, Text } from 'react-native';
import { SheetGroup, SheetRow } from '#/components/sheets/SheetRow';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { AdminReport, AdminReportDetail, ReportedContent } from '#/contract/admin';
import { openAdminActions } from '#/lib/adminSession';
import { agoText } from '#/lib/agoText';
import { AdminMedia } from './AdminMedia';
import { dateTime, kindLabel, quoted, reasonLabel } from './labels';
import { AdminCard, Shots } from './pieces';
import type { Reports } from './useReports';

interface Props {
  report: AdminReport;
  reports: Reports;
  error: string;
  /**
   * Called on the press of either large button; nothing is sent from here.
   */
  onAsk: (kind: 'dismiss' | 'escalate') => void;
}

/** One report: who, what and the proof, and what can be done about it. */
export function ReportDetail({ report, reports, error, onAsk }: Props) {
  const theme = useTheme();
  // The detail is null while it loads. If loading fails, the error appears below the spinner, as
  // the two do not exclude each other.
  const { detail, busy } = reports;
  // Both must hold: a child safety report whose target is not an account gets no such button, and
  // neither does an account reported for another reason.
  const canEscalate = report.reason === 'child_safety' && report.target_is_account;
  return (
    <ScrollView contentContainerStyle={styles.page}>
      <Head report={report} detail={detail} />
      {detail ? (
        <>
          {detail.content && <Reported content={detail.content} report={report} />}
          <Proof report={report} shots={detail.shots} />
          <Actions report={report} detail={detail} reports={reports} />
          {canEscalate && (
            <Touchable
              disabled={busy}
              onPress={() => onAsk('escalate')}
              style={[styles.button, styles.escalate, busy && styles.busy]}
            >
              <Text style={[styles.buttonText, styles.white]}>
                Escalate — ban & report to child safety team
              </Text>
            </Touchable>
          )}
          <Touchable
            disabled={busy}
            onPress={() => onAsk('dismiss')}
            style={[styles.button, { backgroundColor: theme.fill }, busy && styles.busy]}
          >
            <Text style={[styles.buttonText, { color: theme.text }]}>Dismiss — no action needed</Text>
          </Touchable>
        </>
      ) : (
        <ActivityIndicator accessibilityLabel="Loading" color={theme.text2} style={styles.spinner} />
      )}
      {!!error && (
        <Text accessibilityLiveRegion="polite" style={[styles.error, { color: theme.notify }]}>
          {error}
        </Text>
      )}
    </ScrollView>
  );
}

/**
 * Must work without the detail: whatever depends on it is left out or falls back to the report
 * until it arrives.
 */
function Head({ report, detail }: { report: AdminReport; detail: AdminReportDetail | null }) {
  const theme = useTheme();
  const alarm = report.reason === 'child_safety';
  // The kind in the detail comes first, then the one the report was filed with, and "Report" if
  // there is no label for it.
  const kind = kindLabel(detail?.content?.kind ?? report.content_kind) ?? 'Report';
  // Counts as 0 until the detail is there, so the note on other reports appears only once the
  // number is known and above zero.
  const others = detail?.target.other_reports ?? 0;
  // For a chat report these words stand in the card of the message instead, as what the reporter
  // says, so they are not shown twice.
  const isQuoted = report.detail && report.content_kind !== 'chat';
  return (
    <AdminCard alarm={alarm}>
      <Text style={[styles.label, { color: alarm ? theme.notify : theme.text3 }]}>
        {`${reasonLabel(report.reason)} · ${kind}`}
      </Text>
      <Text style={[styles.name, { color: theme.text }]}>
        {`@${report.target}${report.target_name ? `  ${report.target_name}` : ''}`}
      </Text>
      <Text style={[styles.small, { color: theme.text2 }]}>
        {`reported by @${report.reporter} · ${agoText(report.created_at)}${others > 0 ? ` · ${others} other report(s) on them` : ''}`}
      </Text>
      {isQuoted && (
        <Text style={[styles.text, styles.own, { color: theme.text }]}>{quoted(report.detail)}</Text>
      )}
      {detail?.target.banned && (
        <Text style={[styles.standing, { color: theme.notify }]}>Already suspended</Text>
      )}
      {detail?.target.restricted && (
        <Text style={[styles.standing, { color: theme.notify }]}>
          {`Under a time-out until ${dateTime(detail.target.restricted.until)}`}
        </Text>
      )}
    </AdminCard>
  );
}

/** What was reported, also when it is gone by now: the report has kept it. */
function Reported({ content, report }: { content: ReportedContent; report: AdminReport }) {
  const theme = useTheme();
  // The exists flag tells whether the content is still in the app. Text and media are drawn either
  // way, with a note when it is gone.
  const { kind, text, caption, transcript, exists } = content;
  const { snapshot, detail } = report;
  // For an account just its text is used. Other content prefers the caption and falls back to the
  // text when the caption is empty.
  const words = kind === 'user' ? text : caption || text;
  // A plain function and not a component, as it uses no hooks and only saves repeating the text
  // style.
  const line = (said: string, style?: object) => (
    <Text style={[styles.text, { color: theme.text }, style]}>{said}</Text>
  );
  // A chat message can have two versions, its text here and the copy sent with the report. The
  // copy is drawn only if it differs: "hello" against "hello" shows one line, "hello" against
  // "hello you" shows both.
  if (kind === 'chat') {
    return (
      <AdminCard title="The reported message">
        {line(text || '(no text)')}
        {!!snapshot && snapshot !== text && line(`On the reporter’s phone: ${quoted(snapshot)}`, styles.own)}
        {!!detail && line(`What the reporter says: ${quoted(detail)}`, styles.own)}
        <AdminMedia item={content} />
      </AdminCard>
    );
  }
  // A removed post still shows its words and media after the note. AdminMedia draws nothing for
  // content without media, so it needs no condition here.
  return (
    <AdminCard title="What was reported">
      {kind === 'user' && line('The whole account was reported — use “See their posts” below.')}
      {kind !== 'user' && !exists && line('This has already been removed.')}
      {words !== '' && line(words)}
      {!!transcript && line(`Said: ${quoted(transcript)}`, styles.own)}
      <AdminMedia item={content} />
    </AdminCard>
  );
}

/**
 * Three outcomes: the screenshots, a note that there are none, or no card at all.
 */
function Proof({ report, shots }: { report: AdminReport; shots: string[] }) {
  const theme = useTheme();
  if (shots?.length) {
    return (
      <AdminCard title={`Screenshots from the reporter (${shots.length})`}>
        <Shots ids={shots} />
      </AdminCard>
    );
  }
  // The missing screenshots are worth a note only for a chat report, and not for one about child
  // safety. A reported post without any simply has no card here.
  if (report.content_kind !== 'chat' || report.reason === 'child_safety') return null;
  return (
    <AdminCard>
      <Text style={[styles.text, { color: theme.text2 }]}>No screenshots were attached.</Text>
    </AdminCard>
  );
}

interface ActionsProps {
  report: AdminReport;
  detail: AdminReportDetail;
  reports: Reports;
}

/** Where the account is gone, somebody else may bear its name by now: nothing is offered against it. */
function Actions({ report, detail, reports }: ActionsProps) {
  const theme = useTheme();
  const { content } = detail;
  // The current name from the detail is preferred; the name in the report serves when the detail
  // has none.
  const username = detail.target.username || report.target;
  const person = { username, user_id: detail.target.user_id };
  // Carries the report id along, so that the measure is tied to this report. Looking at the
  // person's posts passes the person alone, since it settles nothing.
  const about = { ...person, reportId: report.id };
  // Null unless the content still exists and is something that can be taken down by itself. Chat
  // messages and whole accounts never get the removal row.
  const removable = content?.exists && content.kind !== 'chat' && content.kind !== 'user' ? content : null;
  // Goes into the title of the row in lower case, with "item" for a kind that has no label.
  const noun = removable ? (kindLabel(removable.kind) ?? 'item').toLowerCase() : '';
  // An account that is gone comes without a user_id, and that hides the rows for restricting,
  // suspending and viewing. Removing the content does not depend on it.
  const isThere = detail.target.user_id !== undefined;
  // Wraps each row's work so that a press does nothing while the reports state is busy. The rows
  // get no disabled look, unlike the large buttons.
  const idle = (work: () => void) => () => {
    if (!reports.busy) work();
  };
  return (
    <SheetGroup style={{ backgroundColor: theme.card }}>
      {removable && (
        <SheetRow
          icon="trash"
          danger
          title={`Remove this ${noun} from the app`}
          onPress={idle(() =>
            openAdminActions({
              ...about,
              kind: removable.kind,
              id: removable.id,
              mode: 'takedown',
              onDone: reports.refresh,
            }),
          )}
        />
      )}
      {isThere && (
        <SheetRow
          icon="clock"
          title="Restrict this person (time-out)…"
          onPress={idle(() =>
            openAdminActions({ ...about, kind: 'user', mode: 'restrict', onDone: reports.refresh }),
          )}
        />
      )}
      {isThere && (
        <SheetRow
          icon="ban"
          danger
          title="Suspend this person permanently…"
          onPress={idle(() =>
            openAdminActions({
              ...about,
              kind: 'user',
              mode: 'suspend',
              // Suspending ends with done for this report, where removing and restricting merely
              // refresh the reports.
              onDone: () => reports.done(report.id),
            }),
          )}
        />
      )}
      {isThere && (
        <SheetRow
          icon="user"
          title="See their posts, Moments & comments"
          onPress={idle(() => openAdminActions({ ...person, kind: 'user', mode: 'content' }))}
        />
      )}
    </SheetGroup>
  );
}

/**
 * "own" sets quoted words in italics, which keeps them apart from the labels and notes around
 * them.
 */
const styles = StyleSheet.create({
  page: { paddingHorizontal: 16, paddingTop: 6, paddingBottom: 48 },
  label: { fontSize: 11.5, fontWeight: '700', letterSpacing: 0.5, textTransform: 'uppercase' },
  name: { fontSize: 17, fontWeight: '700', marginTop: 6 },
  small: { fontSize: 12.5, lineHeight: 18, marginTop: 3 },
  text: { fontSize: 14.5, lineHeight: 21, marginBottom: 6 },
  own: { fontStyle: 'italic', marginTop: 6 },
  standing: { fontSize: 13, fontWeight: '700', marginTop: 8 },
  button: {
    minHeight: 50,
    borderRadius: 25,
    alignItems: 'center',
    justifyContent: 'center',
    marginTop: 10,
    paddingHorizontal: 18,
  },
  escalate: { backgroundColor: '#8f1020' },
  buttonText: { fontSize: 15, fontWeight: '700', textAlign: 'center' },
  white: { color: '#ffffff' },
  busy: { opacity: 0.5 },
  spinner: { marginTop: 30 },
  error: { fontSize: 14, lineHeight: 20, marginTop: 16 },
});
