import { Pressable, StyleSheet, TextInput, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useComposerBottomSpace } from '#/components/page/keyboard';
import type { TextLayer } from '#/contract/overlays';
import { OVERLAY_REF_WIDTH } from '#/lib/stories/records';
import { fontStyle, STORY_FONTS } from '#/lib/stories/storyFonts';
import { keepsWriting } from '#/platform/focus';
import { GROWING } from '#/platform/textField';
import { useFrameSize } from '#/platform/window';
import { Chip, Choice, Colors, DonePill, Strip } from './controls';

interface Props {
  layer: TextLayer;
  onChange: (changes: Partial<TextLayer>) => void;
  onDone: () => void;
  /** How far below the page's upper edge the middle of the words stands. */
  onMiddle: (y: number) => void;
}

/** The words of one layer, large over the dimmed canvas. */
export function TextWriting({ layer, onChange, onDone, onMiddle }: Props) {
  const { top } = useSafeAreaInsets();
  const bottom = useComposerBottomSpace(10);
  const { text, color, font, bg } = layer;
  // Written on a canvas as wide as the page: lines break where they will on the real one.
  const { width, height } = useFrameSize();
  const scale = width / OVERLAY_REF_WIDTH;
  const start = top + 62;
  const pick = (picked: string) =>
    onChange(bg ? { bg: picked, color: picked === '#ffffff' ? '#000' : '#fff' } : { color: picked });
  return (
    <View style={StyleSheet.absoluteFill}>
      <Pressable accessible={false} tabIndex={-1} onPress={onDone} style={styles.dim} />
      <DonePill onPress={onDone} style={[styles.done, { top: top + 10 }]} />
      <View style={[styles.column, { top: start, bottom }]}>
        <View style={styles.words}>
          {/* A long text takes this room, too, and then scrolls. */}
          <View style={[styles.above, { height: 0.32 * height - start }]} />
          <TextInput
            accessibilityLabel="Text"
            autoFocus
            multiline
            value={text}
            onChangeText={(words) => onChange({ text: words })}
            onLayout={({ nativeEvent: { layout } }) => onMiddle(start + layout.y + layout.height / 2)}
            placeholder="Type something"
            placeholderTextColor="rgba(255,255,255,0.6)"
            selectionColor="#ff7a4d"
            style={[
              styles.input,
              GROWING,
              fontStyle(font),
              { color, fontSize: 30 * scale, maxWidth: 0.9 * width },
              bg
                ? { backgroundColor: bg, paddingHorizontal: 10 * scale, paddingVertical: 4 * scale }
                : undefined,
            ]}
          />
        </View>
        <View {...keepsWriting} style={styles.tools}>
          <Strip>
            <Choice label="Font">
              {[...STORY_FONTS].map(([key, { label }]) => (
                <Chip
                  key={key}
                  text={label}
                  textStyle={fontStyle(key)}
                  chosen={key === font}
                  onPress={() => onChange({ font: key })}
                />
              ))}
            </Choice>
            <Chip
              text={bg ? 'No bg' : 'Bg'}
              onPress={() =>
                onChange(bg ? { bg: null, color: '#ffffff' } : { bg: '#ffffff', color: '#000000' })
              }
            />
          </Strip>
          <Colors chosen={bg ?? color} onPick={pick} />
        </View>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  dim: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(0,0,0,0.45)' },
  column: { position: 'absolute', left: 0, right: 0, gap: 8, pointerEvents: 'box-none' },
  words: { flex: 1, alignItems: 'center', pointerEvents: 'box-none' },
  above: { flexShrink: 1 },
  input: {
    minWidth: 230,
    maxHeight: '100%',
    flexShrink: 0,
    padding: 0,
    borderRadius: 10,
    textAlign: 'center',
  },
  done: { position: 'absolute', right: 14 },
  tools: { gap: 6 },
});
