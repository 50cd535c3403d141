import { useContext, useEffect, useRef } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ChatLookContext } from '#/components/chat/colors';
import { SendButton } from '#/components/chat/Composer';
import { IconButton } from '#/components/IconButton';
import { useTheme } from '#/components/theme';
import { RecordingPill } from '#/components/voice/RecordingPill';
import { Wave } from '#/components/voice/Wave';
import { useStore } from '#/lib/store';
import { fmtMs } from '#/lib/voice/audio';
import type { TakeEngine } from '#/lib/voice/take';
import { focusIfLost } from '#/platform/focus';

interface Props {
  take: TakeEngine;
  onDiscard: () => void;
  onSend: () => void;
}

/** In the composer's place while a voice message is recorded, and while it is listened to before it goes. */
export function VoiceComposer({ take, onDiscard, onSend }: Props) {
  const { notify, text, card } = useTheme();
  // Over a scene the row has a ground of its own: the scene may be as dark as the icons.
  const ground = useContext(ChatLookContext).ink ? card : undefined;
  const records = useStore(take.state, ({ phase }) => phase === 'starting' || phase === 'recording');
  const row = useRef<View>(null);
  // The button that was pressed is gone, and the focus with it.
  useEffect(() => focusIfLost(row.current), [records]);
  return (
    <View ref={row} role="group" aria-label="Voice message" style={styles.row}>
      <IconButton
        icon="trash"
        label="Discard"
        size={36}
        iconSize={21}
        color={notify}
        ground={ground}
        reach={4}
        onPress={onDiscard}
      />
      {records ? <RecordingPill engine={take} /> : <Review take={take} />}
      {records && (
        <IconButton
          icon="pause"
          label="Stop and listen"
          size={36}
          iconSize={20}
          color={text}
          ground={ground}
          reach={4}
          onPress={() => void take.stop()}
        />
      )}
      <SendButton opacity={1} onPress={onSend} />
    </View>
  );
}

function Review({ take }: { take: TakeEngine }) {
  const theme = useTheme();
  const seconds = useStore(take.state, (state) => state.seconds);
  const { playing, played } = useStore(take.preview.state);
  return (
    <View style={[styles.pill, { backgroundColor: theme.fill, borderColor: theme.hairline }]}>
      <IconButton
        icon={playing ? 'pause' : 'play'}
        label={playing ? 'Stop' : 'Listen'}
        size={28}
        iconSize={12}
        strokeWidth={0}
        color={theme.bg}
        fill={theme.bg}
        ground={theme.text}
        reach={6}
        onPress={take.togglePreview}
      />
      <View style={styles.wave}>
        <Wave
          seed="draft"
          bars={26}
          height={24}
          progress={played}
          playing={playing}
          durationSec={seconds || 1}
          restColor={theme.text3}
        />
      </View>
      <Text style={[styles.time, { color: theme.text }]}>{fmtMs(seconds * 1000)}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  pill: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingLeft: 6,
    paddingRight: 12,
    paddingVertical: 5,
    borderRadius: 999,
    borderWidth: StyleSheet.hairlineWidth,
  },
  wave: { flex: 1, minWidth: 0 },
  time: { fontSize: 13, fontWeight: '600', fontVariant: ['tabular-nums'] },
});
