/*
 * Lets the words of one text layer be typed and styled over the canvas. The layer belongs to the
 * caller: each keystroke, font or colour goes out through `onChange` and comes back as a new
 * `layer`. `TextWriting` handles the coming and going and stays mounted, while `Writing` holds the
 * field and tools and exists only while something is drawn. As the field is laid out it reports
 * its middle, from which the editor works out where the words were written.
 */
import { useEffect, useState } from 'react';
import { Animated, Pressable, StyleSheet, TextInput, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useAnimatedValue } from '#/components/motion/useAnimatedValue';
import { useComposerBottomSpace } from '#/components/page/keyboard';
import { outOfReach } from '#/components/page/outOfReach';
import { useLast } from '#/components/useLast';
import type { TextLayer } from '#/contract/overlays';
import { OVERLAY_REF_WIDTH } from '#/lib/stories/records';
import { fontStyle, STORY_FONTS } from '#/lib/stories/storyFonts';
import { keepsWriting } from '#/platform/focus';
import { NATIVE } from '#/platform/motion';
import { GROWING } from '#/platform/textField';
import { useFrameSize } from '#/platform/window';
import { Chip, Choice, Colors, DonePill, Strip } from './controls';

interface Props {
  /** Null while no text is being written. */
  layer: TextLayer | null;
  /**
   * Carries only the fields that change; the caller merges them into the layer.
   */
  onChange: (changes: Partial<TextLayer>) => void;
  onDone: () => void;
  /** How far below the page's upper edge the middle of the words stands. */
  onMiddle: (y: number) => void;
}

/**
 * Both times are exported so that the editor's dimming fades in step with the words.
 */
export const WRITING_COMES_MS = 120;
export const WRITING_GOES_MS = 150;
const COMING = { toValue: 1, duration: WRITING_COMES_MS, useNativeDriver: NATIVE };
const GOING = { toValue: 0, duration: WRITING_GOES_MS, useNativeDriver: NATIVE };

/** The words of one layer, large over the dimmed canvas. */
export function TextWriting({ layer, ...props }: Props) {
  const open = layer !== null;
  // On closing, `layer` is null at once, but the tools still need a font and colours while they
  // fade out.
  const last = useLast(layer);
  const [drawn, setDrawn] = useState(open);
  // Opening draws in the same pass, without waiting for an effect; closing leaves `drawn` true
  // until the fade has ended.
  if (open && !drawn) setDrawn(true);
  const opacity = useAnimatedValue(0);
  useEffect(() => {
    const fade = Animated.timing(opacity, open ? COMING : GOING);
    // `finished` is false when the cleanup stops the fade, so opening again halfway does not take
    // the new text off the page.
    fade.start(({ finished }) => finished && !open && setDrawn(false));
    return () => fade.stop();
  }, [open, opacity]);
  if (!drawn || !last) return null;
  return (
    <Animated.View {...outOfReach(!open)} style={[styles.page, { opacity }, !open && styles.leaving]}>
      <Writing layer={last} open={open} {...props} />
    </Animated.View>
  );
}

interface WritingProps extends Omit<Props, 'layer'> {
  layer: TextLayer;
  /** Once it closes, the words are on their way to their place on the canvas. */
  open: boolean;
}

function Writing({ layer, open, onChange, onDone, onMiddle }: WritingProps) {
  const { top } = useSafeAreaInsets();
  const bottom = useComposerBottomSpace(10);
  const { text, color, font, bg } = layer;
  // Written on a canvas as wide as the page: lines break where they will on the real one.
  const { width, height } = useFrameSize();
  // Sizes are given for a canvas `OVERLAY_REF_WIDTH` wide: on a page twice as wide the scale is 2
  // and the letters measure 60 instead of 30.
  const scale = width / OVERLAY_REF_WIDTH;
  // The column's upper edge, beneath the Done button. The field's layout counts from there, so
  // `onMiddle` adds it to get a distance from the page's edge. The spacer subtracts it to start
  // short texts at 32% of the page: with a height of 844 and a start of 109 it is about 161 high.
  const start = top + 62;
  // With a ground, the colour picked is the ground's, and the words turn black on white or white
  // on anything else. Without one, it colours the words themselves.
  const pick = (picked: string) =>
    onChange(bg ? { bg: picked, color: picked === '#ffffff' ? '#000' : '#fff' } : { color: picked });
  return (
    <>
      <Pressable accessible={false} tabIndex={-1} onPress={onDone} style={styles.page} />
      <DonePill onPress={onDone} style={[styles.done, { top: top + 10 }]} />
      <View style={[styles.column, { top: start, bottom }]}>
        <View style={styles.words}>
          {/* A long text takes this room, too, and then scrolls. */}
          <View style={[styles.above, { height: 0.32 * height - start }]} />
          {open && (
            <TextInput
              accessibilityLabel="Text"
              allowFontScaling={false}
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
          )}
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
    </>
  );
}

/**
 * `above` may shrink and `input` may not: a growing text first uses up the room over it, and
 * scrolls once it reaches `maxHeight`.
 */
const styles = StyleSheet.create({
  page: StyleSheet.absoluteFill,
  leaving: { pointerEvents: 'none' },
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
