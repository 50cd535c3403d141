import { useCallback, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AttachSheet } from '#/components/chat/AttachSheet';
import { Composer, type ComposerHandle } from '#/components/chat/Composer';
import { PickLimitNotice } from '#/components/chat/PickLimitNotice';
import { useKeptTake } from '#/components/chat/useKeptTake';
import { useFieldNext } from '#/components/page/useFieldNext';
import { useTheme } from '#/components/theme';
import type { DirectChat } from '#/lib/chat/conversation/types';
import { useStore } from '#/lib/store';
import { showToast } from '#/lib/toastBus';
import { useTake } from '#/lib/voice/useTake';
import { whyNoRecording } from '#/platform/recorder';
import { TargetStrip } from './TargetStrip';
import { VoiceComposer } from './VoiceComposer';

interface Props {
  chat: DirectChat;
  open: boolean;
  /** A message goes out. */
  onSend: () => void;
}

/** After this time the menu in which "Edit" was chosen has given back the focus. */
const MENU_GONE_MS = 120;
const REASON_MS = 4_000;
const VOICE = { longest: 300, shortest: 0.7 };

/** Where messages are written and recorded. */
export function ThreadFooter({ chat, open, onSend }: Props) {
  const theme = useTheme();
  const { bottom } = useSafeAreaInsets();
  const notice = useStore(chat, (state) => state.notice);
  const [attaching, setAttaching] = useState(false);
  const take = useTake(VOICE, open);
  const records = useStore(take.state, ({ phase }) => phase !== 'empty');
  useKeptTake(chat, take, open);

  // Set when a recording is thrown away: the field that comes back then gets the focus.
  const writes = useRef(false);
  const writing = useRef<ComposerHandle>(null);
  const composer = useCallback((field: ComposerHandle | null) => {
    writing.current = field;
    if (field && writes.current) field.focus();
    writes.current = false;
  }, []);
  useFieldNext(
    useStore(chat, ({ replyTo, editing }) => replyTo ?? editing),
    () => writing.current?.focus(),
  );
  useFieldNext(records, () => writing.current?.focus());
  const edited = useStore(chat, ({ editing }) => editing);
  useEffect(() => {
    if (!edited) return undefined;
    const timer = setTimeout(() => writing.current?.focus(), MENU_GONE_MS);
    return () => clearTimeout(timer);
  }, [edited]);
  function record() {
    // Whoever allows or refuses the microphone knows of it; that this page can't have one nobody guesses.
    const reason = whyNoRecording();
    if (reason) showToast(reason.message, REASON_MS);
    else void take.start();
  }
  function discard() {
    writes.current = true;
    take.discard();
  }
  function sendVoice() {
    writes.current = true;
    const recording = take.handOver();
    if (!recording) return;
    writes.current = false;
    onSend();
    chat.sendVoice(recording, true);
  }
  return (
    <View>
      <PickLimitNotice text={notice} />
      <TargetStrip chat={chat} />
      <View style={[styles.row, { paddingBottom: 10 + bottom }]}>
        {records ? (
          <VoiceComposer take={take} onDiscard={discard} onSend={sendVoice} />
        ) : (
          <Composer
            ref={composer}
            chat={chat}
            ground={theme.card}
            onAttach={() => setAttaching(true)}
            onMic={record}
            onSend={onSend}
          />
        )}
      </View>
      <AttachSheet
        open={attaching}
        onClose={() => setAttaching(false)}
        onPick={(source) => {
          onSend();
          void chat.attach(source, true);
        }}
      />
    </View>
  );
}

const styles = StyleSheet.create({ row: { paddingHorizontal: 12, paddingTop: 8 } });
