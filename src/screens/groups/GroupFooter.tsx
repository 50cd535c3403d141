import { useContext, useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AttachSheet } from '#/components/chat/AttachSheet';
import { ChatLookContext, useChatColors, usePill } from '#/components/chat/colors';
import { Composer, type ComposerHandle } from '#/components/chat/Composer';
import { PickLimitNotice } from '#/components/chat/PickLimitNotice';
import { useKeptTake } from '#/components/chat/useKeptTake';
import { IconButton } from '#/components/IconButton';
import { useFieldNext } from '#/components/page/useFieldNext';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { BRAND_B } from '#/lib/brand';
import type { GroupChat } from '#/lib/chat/conversation/types';
import { serverTime } from '#/lib/serverTime';
import { useStore } from '#/lib/store';
import { fmtMs } from '#/lib/voice/audio';
import type { TakeEngine } from '#/lib/voice/take';
import { useTake } from '#/lib/voice/useTake';
import { focusIfLost } from '#/platform/focus';
import { whyNoRecording } from '#/platform/recorder';
import { gifPreviewText } from '#/shared/gifToken';
import { untilLabel } from './untilLabel';

interface Props {
  chat: GroupChat;
  open: boolean;
  /** Something lies over the chat. */
  covered: boolean;
  onSend: () => void;
}

const LONGEST_S = 300;
const SHORTEST_S = 0.8;
const VOICE_TEXTS = {
  refused: 'Microphone access is off — turn it on in Settings.',
  notStarted: 'Could not start recording — try again.',
  tooShort: 'Hold the mic a little longer.',
};

/** Where the user writes to the group, or reads until when an admin has muted them. */
export function GroupFooter({ chat, ...props }: Props) {
  const theme = useTheme();
  const { bottom } = useSafeAreaInsets();
  const mutedUntil = useStore(chat, ({ head }) => head.group?.my_muted_until ?? 0);
  const muted = useIsBefore(mutedUntil);
  const pill = usePill();
  return (
    <View style={[styles.footer, { paddingBottom: 10 + bottom }]}>
      {muted ? (
        <Text style={[styles.muted, { color: theme.text3 }, pill && [styles.pill, pill]]}>
          The admin muted you — you can write again in {untilLabel(mutedUntil)}.
        </Text>
      ) : (
        <Writing chat={chat} {...props} />
      )}
    </View>
  );
}

function Writing({ chat, open, covered, ...props }: Props) {
  const theme = useTheme();
  const { otherBubble, otherText } = useChatColors();
  const pill = usePill();
  const inked = useContext(ChatLookContext).ink?.otherText;
  const replyTo = useStore(chat, (state) => state.replyTo);
  const status = useStore(chat, (state) => state.status);
  const notice = useStore(chat, (state) => state.notice);
  const composer = useRef<ComposerHandle>(null);
  const [attaching, setAttaching] = useState(false);
  const take = useTake({ longest: LONGEST_S, shortest: SHORTEST_S, texts: VOICE_TEXTS, hidesReasons: true });
  const phase = useStore(take.state, (state) => state.phase);
  const complaint = useStore(take.state, (state) => state.message);
  const records = phase !== 'empty' && phase !== 'starting';

  function onSend() {
    // The notice about an earlier try would hide the one about this.
    take.say('');
    props.onSend();
  }
  function sendVoice() {
    const recording = take.handOver();
    if (!recording) return;
    onSend();
    chat.sendVoice(recording, true);
  }
  // Once something covers the chat, be it another one, the recording stops and waits.
  useEffect(() => {
    if (covered) void take.stop();
  }, [take, covered]);
  useKeptTake(chat, take, open);
  // A recording that reaches its greatest length is sent by itself; one that the user ended waits.
  useEffect(() => {
    if (phase === 'take' && take.state.get().seconds >= LONGEST_S) sendVoice();
  });
  useEffect(() => {
    if (!replyTo) return undefined;
    const timer = setTimeout(() => composer.current?.focus(), 120);
    return () => clearTimeout(timer);
  }, [replyTo]);
  const write = () => composer.current?.focus();
  useFieldNext(replyTo, write);
  useFieldNext(records, write);
  const told = complaint || status;
  return (
    <>
      <PickLimitNotice text={notice} />
      {replyTo && (
        <View style={[styles.reply, { backgroundColor: otherBubble }]}>
          <View style={styles.replyTexts}>
            <Text numberOfLines={1} style={[styles.replyTitle, { color: otherText }]}>
              Replying to {replyTo.from === 'me' ? 'yourself' : replyTo.name}
            </Text>
            <Text numberOfLines={1} style={[styles.replyText, { color: inked ?? theme.text2 }]}>
              {gifPreviewText(replyTo.preview)}
            </Text>
          </View>
          <IconButton
            icon="close"
            label="Don’t reply"
            size={32}
            iconSize={17}
            reach={8}
            color={inked ?? theme.text2}
            onPress={chat.dropTarget}
          />
        </View>
      )}
      {told !== '' && (
        <Text
          accessibilityRole="alert"
          style={[styles.status, { color: theme.notify }, pill && [styles.pill, pill]]}
        >
          {told}
        </Text>
      )}
      {records ? (
        <RecordingBar engine={take} onSend={sendVoice} />
      ) : (
        <Composer
          ref={composer}
          chat={chat}
          ground={otherBubble}
          color={inked}
          onAttach={() => setAttaching(true)}
          onMic={() => {
            const reason = whyNoRecording();
            chat.setStatus(reason?.message ?? '');
            if (!reason) void take.start();
          }}
          onSend={onSend}
        />
      )}
      <AttachSheet
        open={attaching}
        onClose={() => setAttaching(false)}
        onPick={(source) => {
          onSend();
          void chat.attach(source, true);
        }}
      />
    </>
  );
}

function RecordingBar({ engine, onSend }: { engine: TakeEngine; onSend: () => void }) {
  const theme = useTheme();
  const { seconds, phase } = useStore(engine.state);
  const row = useRef<View>(null);
  // The button that was pressed is gone.
  useEffect(() => focusIfLost(row.current), []);
  return (
    <View ref={row} role="group" aria-label="Voice message" style={styles.recording}>
      <View style={[styles.recordingBox, { backgroundColor: theme.card }]}>
        <View style={styles.dot} />
        <Text style={[styles.time, { color: theme.text }]}>{fmtMs(seconds * 1000)}</Text>
        <Text numberOfLines={1} style={[styles.grow, { color: theme.text2 }]}>
          {phase === 'take' ? 'Recorded' : 'Recording…'}
        </Text>
        <Touchable reach={10} onPress={engine.discard}>
          <Text style={[styles.cancel, { color: theme.notify }]}>Cancel</Text>
        </Touchable>
      </View>
      <IconButton
        icon="send"
        label="Send voice message"
        size={42}
        iconSize={19}
        strokeWidth={2}
        color="#fff"
        ground={theme.primary}
        onPress={onSend}
      />
    </View>
  );
}

/** Whether a time in Unix seconds is still to come; draws again when it is over. */
function useIsBefore(until: number): boolean {
  const [now, setNow] = useState(serverTime);
  const left = until * 1000 - now;
  useEffect(() => {
    if (left <= 0) return undefined;
    // The label counts minutes.
    const timer = setTimeout(() => setNow(serverTime()), Math.min(left + 50, 30_000));
    return () => clearTimeout(timer);
  }, [left]);
  return left > 0;
}

const styles = StyleSheet.create({
  footer: { paddingHorizontal: 12, paddingTop: 8 },
  muted: { fontSize: 13.5, textAlign: 'center', paddingVertical: 12, paddingHorizontal: 16 },
  reply: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    marginBottom: 8,
    paddingLeft: 12,
    paddingRight: 6,
    paddingVertical: 6,
    borderRadius: 12,
    borderLeftWidth: 3,
    borderLeftColor: BRAND_B,
  },
  replyTexts: { flex: 1, minWidth: 0 },
  replyTitle: { fontSize: 11.5, fontWeight: '700' },
  replyText: { alignSelf: 'flex-start', fontSize: 12.5 },
  status: { fontSize: 12.5, fontWeight: '600', textAlign: 'center', marginBottom: 8 },
  pill: { alignSelf: 'center', paddingHorizontal: 14, paddingVertical: 6 },
  recording: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  recordingBox: {
    flex: 1,
    minWidth: 0,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    height: 44,
    borderRadius: 22,
    paddingHorizontal: 16,
  },
  dot: { width: 10, height: 10, borderRadius: 5, backgroundColor: '#ff3b30' },
  time: { fontSize: 14, fontWeight: '600', fontVariant: ['tabular-nums'] },
  grow: { flex: 1, fontSize: 14 },
  cancel: { fontSize: 14, fontWeight: '700' },
});
