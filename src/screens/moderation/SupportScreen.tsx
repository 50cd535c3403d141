import { useEffect, useRef, useState } from 'react';
import { ActivityIndicator, Animated, ScrollView, StyleSheet, Text, TextInput, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Rise } from '#/components/form';
import { Icon } from '#/components/icons/Icon';
import { FastImage } from '#/components/media/FastImage';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { useKeyboardHeight } from '#/components/page/keyboard';
import { Panel } from '#/components/page/Panel';
import { useOpening } from '#/components/page/useOpening';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { SupportTicket } from '#/contract/reports';
import { agoText } from '#/lib/agoText';
import type { PickedAsset } from '#/lib/pictures/pickImage';
import { loadSurely } from '#/lib/serverBack';
import { showToast } from '#/lib/toastBus';
import { useAction } from '#/lib/useAction';
import { useWriting } from '#/lib/useWriting';
import { mediaUrl } from '#/media';
import { NATIVE } from '#/platform/motion';
import { written } from '#/shared/written';
import { social } from '#/social';
import { ShotPicker } from './shots/ShotPicker';
import { MOST_SHOTS, uploadShots, useShots } from './shots/useShots';

interface Props {
  open: boolean;
  token: string;
  onBack: () => void;
}

const LONGEST = 3000;
const SHORTEST = 3;
const SCROLL_WAIT_MS = 120;

/** Writes to the support team, and reads what it answered. Each opening starts anew. */
export function SupportScreen({ open, token, onBack }: Props) {
  // Also when it is opened again before it has slid away.
  const opening = useOpening(open);
  return (
    <Panel open={open} title="Report a problem" onBack={onBack}>
      <Support key={`${token} ${opening}`} open={open} token={token} />
    </Panel>
  );
}

function Support({ open, token }: Pick<Props, 'open' | 'token'>) {
  const insets = useSafeAreaInsets();
  const keyboard = useKeyboardHeight();
  const page = useRef<ScrollView>(null);
  const { tickets, reload } = useHistory(token);
  const [isSent, setIsSent] = useState(false);
  return (
    <ScrollView
      ref={page}
      keyboardShouldPersistTaps="handled"
      contentContainerStyle={[styles.page, { paddingBottom: insets.bottom + 40 + keyboard }]}
    >
      {isSent ? (
        <Sent onAgain={() => setIsSent(false)} />
      ) : (
        <Form
          open={open}
          token={token}
          onFocus={() => setTimeout(() => page.current?.scrollTo({ y: 0, animated: true }), SCROLL_WAIT_MS)}
          onSent={() => {
            setIsSent(true);
            reload();
          }}
        />
      )}
      {tickets.length > 0 && <History tickets={tickets} />}
    </ScrollView>
  );
}

function useHistory(token: string) {
  const [tickets, setTickets] = useState<SupportTicket[]>([]);
  const [loads, setLoads] = useState(0);
  useEffect(
    () =>
      loadSurely(
        () => social.supportMine(token),
        (reply) => setTickets(reply.tickets ?? []),
      ),
    [token, loads],
  );
  return { tickets, reload: () => setLoads((count) => count + 1) };
}

interface FormProps extends Pick<Props, 'open' | 'token'> {
  onSent: () => void;
  onFocus: () => void;
}

const EMPTY = { text: '', shots: [] as readonly PickedAsset[] };

function Form({ open, token, onSent, onFocus }: FormProps) {
  const theme = useTheme();
  const [{ text, shots }, write, writing] = useWriting(open, `support ${token}`, EMPTY);
  const { busy, error, setError, run } = useAction(open);
  const picker = useShots(shots, (next) => write((held) => ({ ...held, shots: next(held.shots) })), setError);

  async function send() {
    const words = written(text);
    if (words.length < SHORTEST) return setError('Write a few words about what happened.');
    await run(
      async () => {
        await writing.send(words, async (id) =>
          social.supportCreate(token, words, await uploadShots(token, shots), id),
        );
        onSent();
      },
      {
        failed: "Couldn't send. Try again.",
        later: () => showToast("Couldn't send your message to the team"),
      },
    );
  }

  return (
    <>
      <Rise>
        <Text style={[styles.intro, { color: theme.text2 }]}>
          {`Something not working, or a question? Tell us what happened. Screenshots help a lot (up to ${MOST_SHOTS}).`}
        </Text>
        <TextInput
          accessibilityLabel="Describe the problem"
          multiline
          maxLength={LONGEST}
          placeholder="Describe the problem…"
          placeholderTextColor={theme.text3}
          value={text}
          onChangeText={(words) => write((held) => ({ ...held, text: words }))}
          editable={!busy}
          onFocus={onFocus}
          style={[styles.input, { color: theme.text, backgroundColor: theme.card }]}
        />
        <Text style={[styles.counter, { color: theme.text3 }]}>{`${text.length}/${LONGEST}`}</Text>
      </Rise>
      <Rise delay={80}>
        <Text style={[styles.label, { color: theme.text }]}>
          {`Screenshots (${shots.length}/${MOST_SHOTS}) — optional`}
        </Text>
        <ShotPicker picker={picker} addIcon="image" disabled={busy} />
        {!!error && (
          <Text accessibilityLiveRegion="polite" style={[styles.error, { color: theme.notify }]}>
            {error}
          </Text>
        )}
        <Touchable
          label="Send"
          disabled={busy}
          onPress={() => void send()}
          style={[styles.send, { backgroundColor: theme.primary }, busy && styles.busy]}
        >
          {busy ? <ActivityIndicator color="#ffffff" /> : <Text style={styles.sendText}>Send</Text>}
        </Touchable>
      </Rise>
    </>
  );
}

function Sent({ onAgain }: { onAgain: () => void }) {
  const theme = useTheme();
  const shown = useAnimatedValue(0);
  useEffect(() => {
    const spring = Animated.spring(shown, { toValue: 1, friction: 5, tension: 120, useNativeDriver: NATIVE });
    spring.start();
    return () => spring.stop();
  }, [shown]);
  const scale = shown.interpolate({ inputRange: [0, 1], outputRange: [0.4, 1] });
  return (
    <Rise>
      <View style={[styles.card, styles.sent, { backgroundColor: theme.card }]}>
        <Animated.View
          style={[styles.check, { backgroundColor: theme.primary, opacity: shown, transform: [{ scale }] }]}
        >
          <Icon name="check" size={32} strokeWidth={2.6} color="#ffffff" />
        </Animated.View>
        <Text accessibilityRole="header" style={[styles.sentTitle, { color: theme.text }]}>
          Sent to the team
        </Text>
        <Text style={[styles.sentText, { color: theme.text2 }]}>
          {"Thank you. We'll reply here, and you'll get a notification when we do."}
        </Text>
        <Touchable onPress={onAgain} style={[styles.again, { backgroundColor: theme.fillPress }]}>
          <Text style={[styles.againText, { color: theme.text }]}>Write another</Text>
        </Touchable>
      </View>
    </Rise>
  );
}

function History({ tickets }: { tickets: SupportTicket[] }) {
  const theme = useTheme();
  const replied = tickets.filter(({ status, reply }) => status === 'sent' && reply).length;
  return (
    <Rise delay={160}>
      <Text accessibilityRole="header" style={[styles.heading, { color: theme.text3 }]}>
        {replied > 0 ? `Your messages · ${replied} replied` : 'Your messages'}
      </Text>
      {tickets.map(({ id, text, shots, status, reply, replied_at, created_at }) => (
        <View key={id} style={[styles.card, { backgroundColor: theme.card }]}>
          <Text style={[styles.small, { color: theme.text3 }]}>
            {`${agoText(created_at)} · ${status === 'sent' ? 'Answered' : 'Waiting for a reply'}`}
          </Text>
          <Text style={[styles.text, { color: theme.text }]}>{text}</Text>
          {!!shots?.length && (
            <View style={styles.thumbs}>
              {shots.map((shot) => (
                <FastImage key={shot} source={{ uri: mediaUrl(shot) }} style={styles.thumb} />
              ))}
            </View>
          )}
          {!!reply && (
            <View style={[styles.reply, { backgroundColor: theme.fillPress }]}>
              <Text style={[styles.small, styles.team, { color: theme.primary }]}>
                {`KIVO TEAM · ${agoText(replied_at)}`}
              </Text>
              <Text style={[styles.text, { color: theme.text }]}>{reply}</Text>
            </View>
          )}
        </View>
      ))}
    </Rise>
  );
}

const styles = StyleSheet.create({
  page: { paddingHorizontal: 20, paddingTop: 4 },
  intro: { fontSize: 14.5, lineHeight: 21 },
  input: {
    minHeight: 130,
    borderRadius: 16,
    padding: 14,
    marginTop: 14,
    fontSize: 15,
    lineHeight: 21,
    textAlignVertical: 'top',
  },
  counter: { fontSize: 12, textAlign: 'right', marginTop: 5 },
  label: { fontSize: 14, fontWeight: '600', marginTop: 12 },
  error: { fontSize: 14, lineHeight: 19, marginTop: 16 },
  send: { height: 52, borderRadius: 26, alignItems: 'center', justifyContent: 'center', marginTop: 22 },
  busy: { opacity: 0.6 },
  sendText: { color: '#ffffff', fontSize: 16, fontWeight: '700' },
  card: { borderRadius: 18, padding: 16, marginBottom: 12 },
  sent: { alignItems: 'center', paddingVertical: 28 },
  check: { width: 64, height: 64, borderRadius: 32, alignItems: 'center', justifyContent: 'center' },
  sentTitle: { fontSize: 19, fontWeight: '800', marginTop: 18 },
  sentText: { fontSize: 14, lineHeight: 20, textAlign: 'center', marginTop: 8, maxWidth: 270 },
  again: { borderRadius: 20, paddingHorizontal: 22, paddingVertical: 11, marginTop: 20 },
  againText: { fontSize: 14, fontWeight: '700' },
  heading: {
    fontSize: 12,
    fontWeight: '700',
    letterSpacing: 0.6,
    textTransform: 'uppercase',
    marginTop: 30,
    marginBottom: 10,
  },
  small: { fontSize: 12 },
  text: { fontSize: 14.5, lineHeight: 20, marginTop: 6 },
  thumbs: { flexDirection: 'row', gap: 8, marginTop: 10 },
  thumb: { width: 52, height: 52, borderRadius: 10 },
  reply: { borderRadius: 14, padding: 12, marginTop: 12 },
  team: { fontWeight: '700' },
});
