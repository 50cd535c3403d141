import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { IconButton } from '#/components/IconButton';
import { Wave } from '#/components/voice/Wave';
import type { UserNote } from '#/contract/notes';
import { useNoteFontStyle } from '#/lib/chat/chatFonts';
import { hashStr } from '#/lib/seeded';
import { useStore } from '#/lib/store';
import { useClip } from '#/lib/voice/useClip';
import { inkOnScene, type SceneColors, WordsEdge } from './sceneWords';

const SIZE = 18;
const SMALLEST = 9;
const LINES = 5;

interface TextProps {
  note: UserNote;
  /** null: the whole text shows in white and in full size, in a place that scrolls. */
  on: SceneColors | null;
}

/** The words of a note, made smaller until five lines hold them. */
export function NoteText({ note, on }: TextProps) {
  const [size, setSize] = useState(SIZE);
  const { lineHeight = SIZE, ...face } = useNoteFontStyle(note.font, size);
  const shrink = (height: number) => {
    if (on && height > LINES * lineHeight + 1) setSize((now) => Math.max(SMALLEST, now - 1));
  };
  const set = [styles.text, face, { lineHeight }];
  return (
    <View style={styles.words}>
      {on && (
        <WordsEdge on={on} style={set}>
          {note.text}
        </WordsEdge>
      )}
      <Text
        onLayout={({ nativeEvent }) => shrink(nativeEvent.layout.height)}
        style={[set, on ? inkOnScene(on) : styles.white]}
      >
        {note.text}
      </Text>
    </View>
  );
}

interface VoiceProps {
  note: UserNote;
  /** The voice falls silent once this is false. */
  open: boolean;
  /** Behind the button. */
  ground: string;
  ink: string;
  rest: string;
}

export function NoteVoice({ note, open, ground, ink, rest }: VoiceProps) {
  const { media_id, duration_s, author } = note;
  const clip = useClip({ mediaId: media_id, seconds: duration_s });
  const { playing, played } = useStore(clip.state);
  useEffect(() => {
    if (!open) void clip.stop();
  }, [clip, open]);
  return (
    <View style={styles.voice}>
      <IconButton
        icon={playing ? 'pause' : 'play'}
        label={playing ? 'Stop' : 'Play'}
        size={56}
        iconSize={22}
        color="#fff"
        ground={ground}
        onPress={clip.toggle}
      />
      <Wave
        seed={hashStr(author.username || 'note')}
        bars={26}
        height={28}
        progress={played}
        playing={playing}
        durationSec={duration_s || 1}
        playedColor={ink}
        restColor={rest}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  words: { maxWidth: '100%' },
  text: { textAlign: 'center' },
  white: { color: '#fff' },
  voice: { alignSelf: 'stretch', alignItems: 'center', gap: 12 },
});
