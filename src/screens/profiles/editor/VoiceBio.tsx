import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { Confirm } from '#/components/overlay/Confirm';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { clockText } from '#/lib/clockText';
import { useStore } from '#/lib/store';
import type { TakeEngine } from '#/lib/voice/take';
import { useClip } from '#/lib/voice/useClip';
import { FieldBox } from './FieldBox';

export const LONGEST_S = 60;

interface Props {
  engine: TakeEngine;
  saved: { ref: string | null; seconds: number };
  disabled: boolean;
  /** Takes the saved one off the profile. */
  onRemove: () => void;
}

/** Records, plays and removes how somebody introduces themselves. */
export function VoiceBio({ engine, saved, disabled, onRemove }: Props) {
  const theme = useTheme();
  const [asks, setAsks] = useState(false);
  const { phase, seconds, message } = useStore(engine.state);
  const kept = useClip({ mediaId: saved.ref, seconds: saved.seconds });
  const hearsTake = useStore(engine.preview.state, ({ playing }) => playing);
  const hearsKept = useStore(kept.state, ({ playing }) => playing);
  const records = phase === 'recording';
  const hasTake = phase === 'take';
  const playing = hearsTake || hearsKept;
  const label = records
    ? `Recording  ${clockText(seconds)} / ${clockText(LONGEST_S)}`
    : hasTake
      ? `Recorded ${clockText(seconds)} — tap to redo`
      : saved.ref
        ? `Saved ${clockText(saved.seconds)} — tap to record a new one`
        : `Tap to record — up to ${clockText(LONGEST_S)}`;
  const color = records ? theme.notify : theme.text;

  function record() {
    if (records) void engine.stop();
    else void kept.stop().then(() => engine.start());
  }
  function remove() {
    setAsks(false);
    void kept.stop();
    if (hasTake) engine.discard();
    else onRemove();
  }
  return (
    <FieldBox label="Voice bio">
      <Touchable disabled={disabled} once onPress={record} style={styles.line}>
        <Icon name={records ? 'pause' : 'mic'} size={18} color={color} />
        <Text style={[styles.text, { color }]}>{label}</Text>
      </Touchable>
      {!records && (hasTake || saved.ref) && (
        <View style={styles.line}>
          <Touchable
            onPress={hasTake ? engine.togglePreview : kept.toggle}
            style={[styles.line, styles.grows]}
          >
            <View style={[styles.disc, { backgroundColor: theme.fill }]}>
              <Icon name={playing ? 'pause' : 'play'} size={12} color={theme.text} fill={theme.text} />
            </View>
            <Text style={[styles.text, { color: theme.text2 }]}>
              {playing ? 'Playing…' : hasTake ? 'Play it back' : 'Play'}
            </Text>
          </Touchable>
          <Touchable disabled={disabled} reach={8} onPress={() => setAsks(true)}>
            <Text style={[styles.text, { color: theme.notify }]}>{hasTake ? 'Discard' : 'Remove'}</Text>
          </Touchable>
        </View>
      )}
      {!!message && <Text style={[styles.text, { color: theme.notify }]}>{message}</Text>}
      <Confirm
        open={asks}
        title={hasTake ? 'Discard this recording?' : 'Remove voice note?'}
        message={
          hasTake ? 'Your new recording will be thrown away.' : 'It will be deleted from your profile.'
        }
        confirmLabel={hasTake ? 'Discard' : 'Remove'}
        destructive
        onCancel={() => setAsks(false)}
        onConfirm={remove}
      />
    </FieldBox>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: 10, minHeight: 36 },
  grows: { flex: 1 },
  text: { fontSize: 14.5, fontVariant: ['tabular-nums'] },
  disc: { width: 28, height: 28, borderRadius: 14, alignItems: 'center', justifyContent: 'center' },
});
