import { useEffect, useRef, useState } from 'react';
import { Animated, ScrollView, StyleSheet, Text, View } from 'react-native';
import { NOTE_SCENES } from '#/art/notes/catalogue';
import { useMouseScroll } from '#/components/motion/useMouseScroll';
import { NoteBg } from '#/components/note/NoteCard';
import { hideKeyboardNow } from '#/components/page/keyboard';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { CHAT_FONTS, loadAllChatFonts, useNoteFontStyle } from '#/lib/chat/chatFonts';
import { fadeEndsAcross } from '#/platform/fadedEnds';
import { keepsWriting } from '#/platform/focus';
import { orSystem } from '#/platform/fonts';
import { useFrameSize } from '#/platform/window';
import { ModePill } from './ModePill';
import { SceneSwatch } from './SceneSwatch';
import type { NoteDraft } from './useNoteDraft';

interface Props {
  draft: NoteDraft['draft'];
  onChange: NoteDraft['change'];
  onPick: (scene: string) => void;
  backdrop: Animated.Value;
  /** Room below the bar, to the keyboard or the window's edge. */
  space: number;
}

/** What a note is made of: text or voice, a scene, a font. */
export function ComposerBar({ draft, onChange, onPick, backdrop, space }: Props) {
  const theme = useTheme();
  const { width } = useFrameSize();
  const [panel, setPanel] = useState<'bg' | 'font'>('bg');
  const { fontFamily, fontWeight } = useNoteFontStyle(draft.font, 16);
  const isText = draft.mode === 'text';
  const fonts = panel === 'font' && isText;
  const translateX = backdrop.interpolate({ inputRange: [0, 1], outputRange: [width, 0] });
  return (
    <Animated.View
      {...keepsWriting}
      style={[styles.bar, { paddingBottom: space, transform: [{ translateX }] }]}
    >
      <ModePill
        value={draft.mode}
        onChange={(mode) => {
          if (mode === 'voice') hideKeyboardNow();
          onChange({ mode });
        }}
      />
      <View style={styles.rows}>
        <Row
          label="Wallpaper"
          shown={!fonts}
          from={(SWATCH + GAP) * (NOTE_SCENES.findIndex(({ id }) => id === draft.bg) - 1.5)}
        >
          {NOTE_SCENES.map(({ id, name }) => (
            <SceneSwatch
              key={id}
              id={id}
              name={name}
              selected={id === draft.bg}
              onPick={onPick}
              ring={theme.text}
            />
          ))}
        </Row>
        {isText && (
          <Row label="Font" shown={fonts}>
            <FontChips chosen={draft.font} onPick={(font) => onChange({ font })} />
          </Row>
        )}
      </View>
      {isText && (
        <Touchable
          label={fonts ? 'Wallpapers' : 'Fonts'}
          onPress={() => setPanel(fonts ? 'bg' : 'font')}
          style={[styles.panel, { backgroundColor: theme.card }]}
        >
          {fonts ? (
            <View style={styles.ground}>
              <NoteBg sceneId={draft.bg} />
            </View>
          ) : (
            <Text style={[styles.letters, { color: theme.text, fontFamily, fontWeight }]}>Aa</Text>
          )}
        </Touchable>
      )}
    </Animated.View>
  );
}

interface RowProps {
  label: string;
  shown: boolean;
  /** How far it is scrolled when it appears, so that what is chosen is in sight. */
  from?: number;
  children: React.ReactNode;
}

/** Keeps its place while it is hidden. */
function Row({ label, shown, from = 0, children }: RowProps) {
  const strip = useRef<ScrollView>(null);
  useMouseScroll(strip);
  useEffect(() => fadeEndsAcross(strip.current), []);
  const placed = useRef(false);
  const place = () => {
    if (!placed.current && from > 0) strip.current?.scrollTo({ x: from, animated: false });
    placed.current = true;
  };
  return (
    <ScrollView
      ref={strip}
      horizontal
      accessibilityRole="radiogroup"
      accessibilityLabel={label}
      onContentSizeChange={place}
      keyboardShouldPersistTaps="always"
      showsHorizontalScrollIndicator={false}
      fadingEdgeLength={20}
      style={!shown && styles.hidden}
      contentContainerStyle={styles.row}
    >
      {children}
    </ScrollView>
  );
}

const SWATCH = 42;
const GAP = 6;
const FONTS_AFTER_MS = 600;
let allLoaded = false;

function FontChips({ chosen, onPick }: { chosen: string; onPick: (font: string) => void }) {
  const theme = useTheme();
  const [own, setOwn] = useState(allLoaded);
  useEffect(() => {
    if (allLoaded) return;
    let shown = true;
    const timer = setTimeout(() => {
      void loadAllChatFonts().then(() => {
        allLoaded = true;
        if (shown) setOwn(true);
      });
    }, FONTS_AFTER_MS);
    return () => {
      shown = false;
      clearTimeout(timer);
    };
  }, []);
  return CHAT_FONTS.map(({ id, name, family, size }) => {
    const on = id === chosen;
    const face = own && family && { fontFamily: orSystem(family), fontSize: Math.min(17, size + 1), fontWeight: 'normal' as const }; // prettier-ignore
    return (
      <Touchable
        key={id}
        accessibilityRole="radio"
        aria-checked={on}
        onPress={() => onPick(id)}
        style={[styles.chip, { backgroundColor: on ? theme.text : theme.card }]}
      >
        <Text numberOfLines={1} style={[styles.chipText, face, { color: on ? theme.bg : theme.text }]}>
          {name}
        </Text>
      </Touchable>
    );
  });
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingHorizontal: 12, paddingTop: 8 },
  rows: { flex: 1, height: 42, justifyContent: 'center' },
  row: { alignItems: 'center', gap: GAP },
  hidden: { display: 'none' },
  panel: { width: 40, height: 40, borderRadius: 20, alignItems: 'center', justifyContent: 'center' },
  ground: { width: 28, height: 28, borderRadius: 14, overflow: 'hidden' },
  letters: { fontSize: 16, lineHeight: 20 },
  chip: { height: 36, borderRadius: 18, paddingHorizontal: 12, justifyContent: 'center' },
  chipText: { fontSize: 14, fontWeight: '600' },
});
