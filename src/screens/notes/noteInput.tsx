import type { RefObject } from 'react';
import { StyleSheet, Text, TextInput, type TextStyle, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { Touchable } from '#/components/Touchable';
import { useNoteFontStyle } from '#/lib/chatFonts';
import { clockText } from '#/lib/clockText';
import { useStore } from '#/lib/store';
import { isRecording, type TakeEngine } from '#/lib/voice/take';
import { GROWING } from '#/platform/textField';

/** Keeps words readable on whatever passes behind them. */
export function inkOnScene(ink: string): TextStyle {
  const halo = ink.startsWith('#fff') ? 'rgba(0,0,0,0.45)' : 'rgba(255,255,255,0.6)';
  return {
    color: ink,
    textShadowColor: halo,
    textShadowRadius: 6,
    textShadowOffset: { width: 0, height: 0 },
  };
}

interface FieldProps {
  field: RefObject<TextInput | null>;
  value: string;
  onChange: (text: string) => void;
  font: string;
  ink: string;
}

/** The text of a note, on its card. */
export function NoteField({ field, value, onChange, font, ink }: FieldProps) {
  const face = useNoteFontStyle(font, 19);
  return (
    <TextInput
      ref={field}
      accessibilityLabel="Note"
      multiline
      value={value}
      onChangeText={onChange}
      placeholder="Share a thought…"
      placeholderTextColor={`${ink}99`}
      selectionColor={ink}
      style={[styles.field, GROWING, face, inkOnScene(ink)]}
    />
  );
}

/** Records a voice, then plays it. */
export function VoiceControl({ engine, ink }: { engine: TakeEngine; ink: string }) {
  const now = useStore(engine.state);
  const playing = useStore(engine.preview.state, (preview) => preview.playing);
  const recording = isRecording(now);
  const time = clockText(now.seconds);
  const status = recording
    ? `Recording  ${time}`
    : now.phase !== 'take'
      ? 'Tap to record'
      : playing
        ? 'Playing…'
        : `Voice note  ${time}`;
  const press = () => {
    if (now.phase === 'take') engine.togglePreview();
    else void (recording ? engine.stop() : engine.start());
  };
  const icon = recording || playing ? 'pause' : now.phase === 'take' ? 'play' : 'mic';
  return (
    <Touchable onPress={press} style={styles.control}>
      <View style={styles.disc}>
        <Icon name={icon} size={17} color="#fff" />
      </View>
      <Text style={[styles.status, inkOnScene(ink)]}>{status}</Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  field: { minWidth: 118, maxWidth: '100%', maxHeight: 120, padding: 0, textAlign: 'center' },
  control: { flexDirection: 'row', alignItems: 'center', gap: 10, padding: 8 },
  disc: {
    width: 36,
    height: 36,
    borderRadius: 18,
    backgroundColor: 'rgba(0,0,0,0.35)',
    alignItems: 'center',
    justifyContent: 'center',
  },
  status: { fontSize: 15, fontWeight: '700', fontVariant: ['tabular-nums'] },
});
