/*
 * Previews chat scenes behind a list of sample messages, with one row to choose the scene and
 * another to open or close the chat and choose a font. All three choices live in one component.
 * The scene sets the colours of the other side's bubbles, the font styles every bubble, and the
 * open flag goes to SceneGate as ready.
 */
import { useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { SceneGate } from '#/components/scene/SceneGate';
import { CHAT_FONTS, useChatFontStyle } from '#/lib/chat/chatFonts';
import { SCENES } from '#/lib/chatScenes';
import type { GalleryPage } from '../types';

const LINES = [
  'Are you still up?',
  'Always. What is it?',
  'I found the tape we made in the summer of the long drive. All of it, even the song with the broken string.',
  'No way',
  'Side B is you laughing for four minutes',
  'Bring it on Friday, I have a player',
  'Deal. And soup?',
  'Soup, and the good bread 🥖',
];

function Chat() {
  // Would be undefined if SCENES were empty, hence the optional chaining wherever scene is read.
  const [scene, setScene] = useState(SCENES[0]);
  const [font, setFont] = useState('default');
  const [open, setOpen] = useState(true);
  // A dark scene gets dark, nearly opaque bubbles with white text, a light one the reverse. With
  // no scene, the light pair applies.
  const other = scene?.dark
    ? { backgroundColor: 'rgba(24,22,30,0.86)', color: '#ffffff' }
    : { backgroundColor: 'rgba(255,255,255,0.96)', color: '#141414' };
  const style = useChatFontStyle(font);
  // The key gives each scene its own SceneGate, so a switch unmounts the old one, while Open and
  // Close just flip ready on the mounted one. The 48 bubbles repeat the eight lines six times, odd
  // indexes as own messages; as eight is even, a line keeps its side in every round. The font
  // style comes last and so wins over the bubble's own size.
  return (
    <View style={styles.page}>
      <ScrollView horizontal>
        {SCENES.map((each) => (
          <Choice key={each.id} name={each.name} chosen={each === scene} onPress={() => setScene(each)} />
        ))}
      </ScrollView>
      <ScrollView horizontal>
        <Choice name={open ? 'Close' : 'Open'} onPress={() => setOpen(!open)} />
        {CHAT_FONTS.map(({ id, name }) => (
          <Choice key={id} name={name} chosen={id === font} onPress={() => setFont(id)} />
        ))}
      </ScrollView>
      <View style={styles.chat}>
        <SceneGate key={scene?.id} id={scene?.id} ready={open} />
        <ScrollView testID="messages" contentContainerStyle={styles.list}>
          {Array.from({ length: 48 }, (_, index) => (
            <Text key={index} style={[styles.bubble, index % 2 ? styles.own : other, style]}>
              {LINES[index % LINES.length]}
            </Text>
          ))}
        </ScrollView>
      </View>
    </View>
  );
}

function Choice({ name, chosen, onPress }: { name: string; chosen?: boolean; onPress: () => void }) {
  // Leaving chosen out adds no highlight, which is why the Open and Close button stays grey.
  return (
    <Pressable accessibilityRole="button" onPress={onPress} style={styles.choice}>
      <Text style={[styles.name, chosen && styles.chosen]}>{name}</Text>
    </Pressable>
  );
}

export const page: GalleryPage = { title: 'scenes', items: [{ name: 'behind a chat', draw: Chat }] };

const styles = StyleSheet.create({
  page: { gap: 4 },
  choice: { padding: 6 },
  name: { color: '#888888' },
  chosen: { color: '#4a90ff' },
  chat: { height: 700, borderRadius: 16, overflow: 'hidden' },
  list: { padding: 12, gap: 10 },
  bubble: {
    alignSelf: 'flex-start',
    maxWidth: '78%',
    padding: 10,
    borderRadius: 18,
    overflow: 'hidden',
    fontSize: 15,
  },
  own: { alignSelf: 'flex-end', backgroundColor: '#4a6cf7', color: '#ffffff' },
});
