import { useEffect, useRef, useState } from 'react';
import { ActivityIndicator, ScrollView, StyleSheet, Text, TextInput, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Icon } from '#/components/icons/Icon';
import { AppModal } from '#/components/overlay/AppModal';
import { BackButton } from '#/components/page/BackButton';
import { useKeyboardHeight } from '#/components/page/keyboard';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { ReportReason } from '#/contract/reports';
import type { PickedAsset } from '#/lib/pictures/pickImage';
import { noteOpenOnPost } from '#/lib/posts/openOnPost';
import { showToast } from '#/lib/toastBus';
import { useAction } from '#/lib/useAction';
import { useWriting } from '#/lib/useWriting';
import { closeReport, useReport, type OpenReport } from './report/openReport';
import {
  nounOf,
  REPORT_REASONS,
  reportedKind,
  sendReport,
  shotsRule,
  whatIsMissing,
  type ReportTarget,
} from './report/reportTarget';
import { ThanksBurst } from './report/ThanksBurst';
import { ShotPicker } from './shots/ShotPicker';
import { MOST_SHOTS, uploadShots, useShots } from './shots/useShots';

const MOST_DETAILS = 4000;
const SCROLL_WAIT_MS = 120;

/** Draws the report that `openReport` has opened: of an account, a post, a message or a comment. */
export function ReportScreen({ token }: { token: string }) {
  const report = useReport();
  // Another session begins without it.
  useEffect(() => closeReport, []);
  return report && <Page {...report} token={token} />;
}

function Page({ onReported, ...target }: OpenReport & { token: string }) {
  const [isSent, setSent] = useState(false);
  const { postId } = target;
  // Whoever closes it finds the post where it was, as to hear it once more.
  useEffect(() => (postId ? noteOpenOnPost() : undefined), [postId]);
  function leave() {
    if (isSent) onReported?.();
    closeReport();
  }
  return (
    <AppModal visible animationType="slide" statusBarTranslucent onRequestClose={leave}>
      <Report {...target} isSent={isSent} onSent={() => setSent(true)} onLeave={leave} />
    </AppModal>
  );
}

interface ReportProps extends ReportTarget {
  token: string;
  isSent: boolean;
  onSent: () => void;
  onLeave: () => void;
}

function Report({ token, isSent, onSent, onLeave, ...target }: ReportProps) {
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const { displayName = '' } = target;
  const title =
    reportedKind(target) === 'account' ? `Report ${displayName}`.trim() : `Report this ${nounOf(target)}`;
  return (
    <View style={[styles.page, { backgroundColor: theme.bg, paddingTop: insets.top }]}>
      <View style={styles.header}>
        <BackButton onPress={onLeave} size={40} />
        <Text accessibilityRole="header" numberOfLines={2} style={[styles.headerText, { color: theme.text }]}>
          {title}
        </Text>
        <View style={styles.balance} />
      </View>
      {isSent ? (
        <ThanksBurst name={displayName} onOk={onLeave} />
      ) : (
        <Form token={token} target={target} onSent={onSent} />
      )}
    </View>
  );
}

/** What the words are about, however else it changes while they are written. */
function idOf({ commentId, messageId, postId, person }: ReportTarget): string | undefined {
  return commentId || messageId || postId || person?.user_id || person?.username;
}

const EMPTY = { reason: null as ReportReason | null, details: '', shots: [] as readonly PickedAsset[] };

function Form({ token, target, onSent }: { token: string; target: ReportTarget; onSent: () => void }) {
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const keyboard = useKeyboardHeight();
  const page = useRef<ScrollView>(null);
  const about = `report ${token} ${reportedKind(target)} ${idOf(target)}`;
  const [{ reason, details, shots }, write, { send }] = useWriting(true, about, EMPTY);
  const fill = (changes: Partial<typeof EMPTY>) => write((held) => ({ ...held, ...changes }));
  const { busy, error, setError, run } = useAction(about);
  /** What was missing at the last try. */
  const [askedFor, setAskedFor] = useState('');
  const picker = useShots(shots, (next) => write((held) => ({ ...held, shots: next(held.shots) })), setError);
  const missing = whatIsMissing(target, reason, shots.length);
  const complaint = error || (askedFor === missing ? missing : '');
  const question = `Why are you reporting this ${nounOf(target)}?`;

  async function submit() {
    setError('');
    setAskedFor(missing);
    if (missing || !reason) return;
    await run(
      async () => {
        await send(details, async (id) =>
          sendReport(token, target, reason, details, await uploadShots(token, shots), id),
        );
        onSent();
      },
      { failed: "Couldn't send the report. Try again.", later: () => showToast("Couldn't send the report") },
    );
  }

  return (
    <ScrollView
      ref={page}
      keyboardShouldPersistTaps="handled"
      keyboardDismissMode="interactive"
      contentContainerStyle={[styles.form, { paddingBottom: insets.bottom + 40 + keyboard }]}
    >
      <Text style={[styles.prompt, { color: theme.text }]}>{question}</Text>
      <View accessibilityRole="radiogroup" accessibilityLabel={question}>
        {REPORT_REASONS.map(([key, label], index) => (
          <Touchable
            key={key}
            accessibilityRole="radio"
            aria-checked={key === reason}
            disabled={busy}
            onPress={() => fill({ reason: key })}
            style={[styles.reason, index > 0 && { borderColor: theme.hairline, ...styles.lined }]}
          >
            <Text style={[styles.reasonText, { color: theme.text }]}>{label}</Text>
            {key === reason && <Icon name="check" size={20} strokeWidth={2.4} color={theme.primary} />}
          </Touchable>
        ))}
      </View>
      <Text style={[styles.label, { color: theme.text }]}>Add details (optional)</Text>
      <TextInput
        accessibilityLabel="Details"
        multiline
        maxLength={MOST_DETAILS}
        placeholder="Tell us what happened…"
        placeholderTextColor={theme.text3}
        value={details}
        onChangeText={(text) => fill({ details: text })}
        editable={!busy}
        onFocus={() => setTimeout(() => page.current?.scrollToEnd({ animated: true }), SCROLL_WAIT_MS)}
        style={[styles.details, { color: theme.text, backgroundColor: theme.card }]}
      />
      <Text style={[styles.counter, { color: theme.text3 }]}>{`${details.length}/${MOST_DETAILS}`}</Text>
      <Text style={[styles.label, { color: theme.text }]}>
        {`Screenshots (${shots.length}/${MOST_SHOTS}) — ${shotsRule(target, reason)}`}
      </Text>
      <ShotPicker picker={picker} addIcon="plus" disabled={busy} />
      {!!complaint && (
        <Text accessibilityLiveRegion="polite" style={[styles.error, { color: theme.notify }]}>
          {complaint}
        </Text>
      )}
      <Touchable
        label="Submit report"
        disabled={busy}
        onPress={() => void submit()}
        style={[styles.submit, { backgroundColor: theme.notify }, busy && styles.busy]}
      >
        {busy ? <ActivityIndicator color="#ffffff" /> : <Text style={styles.submitText}>Submit report</Text>}
      </Touchable>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  header: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 10, paddingVertical: 8 },
  headerText: { flex: 1, fontSize: 17, fontWeight: '700', textAlign: 'center' },
  balance: { width: 40 },
  form: { paddingHorizontal: 20, paddingTop: 8 },
  prompt: { fontSize: 18, fontWeight: '700', marginBottom: 8 },
  reason: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 50, paddingVertical: 12 },
  lined: { borderTopWidth: StyleSheet.hairlineWidth },
  reasonText: { flex: 1, fontSize: 15, lineHeight: 20 },
  label: { fontSize: 14, lineHeight: 19, fontWeight: '600', marginTop: 22 },
  details: {
    minHeight: 110,
    borderRadius: 16,
    padding: 14,
    marginTop: 10,
    fontSize: 15,
    lineHeight: 21,
    textAlignVertical: 'top',
  },
  counter: { fontSize: 12, textAlign: 'right', marginTop: 5 },
  error: { fontSize: 14, lineHeight: 19, marginTop: 16 },
  submit: { height: 52, borderRadius: 26, alignItems: 'center', justifyContent: 'center', marginTop: 22 },
  busy: { opacity: 0.6 },
  submitText: { color: '#ffffff', fontSize: 16, fontWeight: '700' },
});
