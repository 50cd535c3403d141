import { type RefObject, useState } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { Touchable } from '#/components/Touchable';
import { useNoteFontStyle } from '#/lib/chat/chatFonts';
import { clockText } from '#/lib/clockText';
import { useStore } from '#/lib/store';
import { isRecording, type TakeEngine } from '#/lib/voice/take';
import { GROWING, HINT_IN_LINES, scrolledTo } from '#/platform/textField';
import { inkOnScene, type SceneColors, WordsEdge } from './sceneWords';

interface FieldProps {
  field: RefObject<TextInput | null>;
  value: string;
  onChange: (text: string) => void;
  font: string;
  on: SceneColors;
}

export const PLACEHOLDER = 'Share a thought…';

/** The text of a note, on its card. */
export function NoteField({ field, value, onChange, font, on }: FieldProps) {
  const face = useNoteFontStyle(font, 19);
  const [scrolled, setScrolled] = useState(0);
  return (
    <View style={styles.fieldPlace}>
      <WordsEdge on={on} style={[styles.words, face]} scrolled={scrolled} wide={!value}>
        {value || PLACEHOLDER}
      </WordsEdge>
      <TextInput
        ref={field}
        accessibilityLabel="Note"
        multiline
        value={value}
        onChangeText={onChange}
        onScroll={(event) => setScrolled(scrolledTo(event))}
        placeholder={PLACEHOLDER}
        {...HINT_IN_LINES}
        placeholderTextColor={`${on.text}99`}
        selectionColor={on.text}
        style={[styles.field, styles.words, GROWING, face, inkOnScene(on, !value)]}
      />
    </View>
  );
}

/** Records a voice, then plays it. */
export function VoiceControl({ engine, on }: { engine: TakeEngine; on: SceneColors }) {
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
    <Touchable once onPress={press} style={styles.control}>
      <View style={styles.disc}>
        <Icon name={icon} size={17} color="#fff" />
      </View>
      <View>
        <WordsEdge on={on} style={styles.status}>
          {status}
        </WordsEdge>
        <Text style={[styles.status, inkOnScene(on)]}>{status}</Text>
      </View>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  fieldPlace: { maxWidth: '100%', overflow: 'hidden' },
  field: { minWidth: 118, maxHeight: 120, padding: 0 },
  words: { textAlign: 'center' },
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
