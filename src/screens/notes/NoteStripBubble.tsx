import { LinearGradient } from 'expo-linear-gradient';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { noteScene } from '#/art/notes/catalogue';
import { Icon } from '#/components/icons/Icon';
import { NoteBg } from '#/components/note/NoteCard';
import type { UserNote } from '#/contract/notes';
import { useNoteFontStyle } from '#/lib/chat/chatFonts';
import { memo } from '#/lib/memo';
import { bgStops } from '#/lib/stories/storyBackgrounds';
import { wholeDots } from '#/platform/clip';
import { noteBars } from './noteBars';

interface Props {
  note: UserNote;
  style?: StyleProp<ViewStyle>;
}

/** A note as it floats above its author's picture. */
export const NoteStripBubble = memo(function NoteStripBubble({ note, style }: Props) {
  const scene = noteScene(note.bg);
  const ink = scene?.text ?? '#fff';
  return (
    <View style={[styles.bubble, style]}>
      {scene ? (
        <>
          <NoteBg sceneId={note.bg} />
          <View style={[styles.haze, { backgroundColor: scene.paper }]} />
        </>
      ) : (
        <LinearGradient
          colors={bgStops(note.bg)}
          start={{ x: 0, y: 0 }}
          end={{ x: 1, y: 1 }}
          style={StyleSheet.absoluteFill}
        />
      )}
      {note.kind === 'voice' ? (
        <Voice note={note} ink={ink} paper={scene?.paper ?? '#333'} />
      ) : (
        <Words note={note} ink={ink} />
      )}
    </View>
  );
});

function Words({ note, ink }: { note: UserNote; ink: string }) {
  const { fontSize = 12.5, ...face } = useNoteFontStyle(note.font, 12.5);
  return (
    <Text
      numberOfLines={2}
      style={[styles.text, wholeDots, face, { color: ink, fontSize: Math.min(15, fontSize), lineHeight: 15 }]}
    >
      {note.text}
    </Text>
  );
}

function Voice({ note, ink, paper }: { note: UserNote; ink: string; paper: string }) {
  return (
    <>
      <View style={[styles.play, { backgroundColor: ink }]}>
        <Icon name="play" size={9} color={paper} />
      </View>
      <View style={styles.bars}>
        {noteBars(note).map((height, bar) => (
          <View key={bar} style={[styles.bar, { height, backgroundColor: ink }]} />
        ))}
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  bubble: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    borderRadius: 12,
    overflow: 'hidden',
    paddingHorizontal: 9,
    paddingVertical: 7,
  },
  // Words this small are lost on dark trees or a light moon.
  haze: { ...StyleSheet.absoluteFill, opacity: 0.5 },
  text: { flexShrink: 1, textAlign: 'center' },
  play: {
    width: 20,
    height: 20,
    borderRadius: 10,
    opacity: 0.95,
    alignItems: 'center',
    justifyContent: 'center',
  },
  bars: { flexDirection: 'row', alignItems: 'center', gap: 2, height: 18, marginLeft: 2 },
  bar: { width: 2.5, borderRadius: 1.5, opacity: 0.85 },
});
