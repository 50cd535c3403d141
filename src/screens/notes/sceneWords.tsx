import { StyleSheet, Text, type StyleProp, type TextStyle, View } from 'react-native';
import type { NoteSceneInfo } from '#/art/notes/types';
import { textEdge } from '#/platform/textEdge';

export type SceneColors = Pick<NoteSceneInfo, 'text' | 'paper'>;

/** Keeps words readable on the figures that stand behind them, without hiding these. Faint ones need a wide edge. */
export function inkOnScene({ text, paper }: SceneColors, wide = false): TextStyle {
  const halo = text.startsWith('#fff') ? 'rgba(0,0,0,0.45)' : 'rgba(255,255,255,0.6)';
  return {
    color: text,
    textShadowColor: halo,
    textShadowRadius: 6,
    textShadowOffset: { width: 0, height: 0 },
    ...textEdge(paper, wide).own,
  };
}

interface EdgeProps {
  on: SceneColors;
  /** As the words themselves are set. */
  style: StyleProp<TextStyle>;
  /** How far the words are scrolled. */
  scrolled?: number;
  wide?: boolean;
  children: string;
}

/** What lies beneath the words of `inkOnScene`, in the view that fits closely around them. */
export function WordsEdge({ on, style, scrolled = 0, wide = false, children }: EdgeProps) {
  const { beneath } = textEdge(on.paper, wide);
  if (beneath.length === 0) return null;
  return (
    <View aria-hidden importantForAccessibility="no-hide-descendants" style={styles.beneath}>
      {beneath.map((edge, index) => (
        <Text key={index} style={[style, styles.copy, { top: -scrolled }, edge]}>
          {children}
        </Text>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  beneath: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  copy: { position: 'absolute', left: 0, right: 0 },
});
