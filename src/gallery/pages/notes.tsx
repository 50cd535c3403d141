import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { NOTE_SCENES } from '#/art/notes/catalogue';
import { NoteCard } from '#/components/note/NoteCard';
import { useTheme } from '#/components/theme';
import type { NotesFeed, UserNote } from '#/contract/notes';
import type { OnlineFriend } from '#/contract/services';
import { CHAT_FONTS } from '#/lib/chat/chatFonts';
import { showToast } from '#/lib/toastBus';
import { NoteText } from '#/screens/notes/noteContent';
import { NotesStrip } from '#/screens/notes/NotesStrip';
import { SceneSwatch } from '#/screens/notes/SceneSwatch';
import type { Session } from '#/sessionStore';
import { BothThemes } from '../BothThemes';
import { Press } from '../Opens';
import type { GalleryPage } from '../types';
import { useSession } from '../useSession';

const TEXTS = [
  'Soup?',
  'Looking for a penguin',
  'Turn the record over',
  'home by nine 🌙',
  'Legs: gone. Heart: full.',
];

const people: OnlineFriend[] = Array.from({ length: 30 }, (_, at) => ({
  user_id: `person${at}`,
  username: `person${at}`,
  name: ['Ines', 'Noor', 'A rather long name', 'Tomás', 'Priya'][at % 5]!,
  avatar_kind: 'builtin',
  avatar_ref: `v${String(1 + (at % 25)).padStart(2, '0')}`,
  ring: null,
  online: at % 3 === 0,
}));

/** One for each scene in turn, every seventh a voice and one without a scene. */
const notes: UserNote[] = people.map((author, at) => ({
  id: `note${at}`,
  kind: at % 7 === 2 ? 'voice' : 'text',
  text: at % 7 === 2 ? '' : TEXTS[at % TEXTS.length]!,
  media_id: null,
  duration_s: at % 7 === 2 ? 12 : 0,
  bg: at === 3 ? null : NOTE_SCENES[(21 + at) % NOTE_SCENES.length]!.id,
  font: CHAT_FONTS[(at * 3) % CHAT_FONTS.length]!.id,
  author,
  liked: at === 1,
}));

const nobody = { token: '', user: { user_id: 'me', username: 'me', name: 'Me' } } as Session;

function Strip({ shown, feed }: { shown: OnlineFriend[]; feed: NotesFeed }) {
  const session = useSession() ?? nobody;
  return (
    <NotesStrip
      token={session.token}
      session={session}
      presence={shown}
      isReady
      notes={feed}
      openThreadWith={(username) => showToast(username)}
      loadLists={() => showToast('Loading')}
    />
  );
}

function Strips() {
  return (
    <BothThemes>
      <Strip shown={people} feed={{ mine: { ...notes[5]!, author: people[5]! }, friends: notes }} />
      <Strip shown={[]} feed={{ mine: null, friends: [] }} />
    </BothThemes>
  );
}

/** Any scene at full size, as often as one likes. */
function Card() {
  const { text } = useTheme();
  const [scene, setScene] = useState('pocket_magic');
  const [plays, setPlays] = useState(0);
  return (
    <View style={styles.card}>
      <NoteCard sceneId={scene} width={300} playKey={plays} />
      <Press label="Once more" onPress={() => setPlays(plays + 1)} />
      <ScrollView horizontal>
        {NOTE_SCENES.map(({ id, name }) => (
          <SceneSwatch key={id} id={id} name={name} selected={id === scene} onPick={setScene} ring={text} />
        ))}
      </ScrollView>
    </View>
  );
}

const WORDS = {
  none: '',
  'one line': 'home by nine 🌙',
  'two lines': 'Turn the record over, it goes on',
  'the most': 'Turn the record over, it goes on and nobody knows for how long we stay here now!',
};

function Stills() {
  const [words, setWords] = useState<string>();
  const [first] = notes;
  return (
    <View style={styles.grid}>
      {Object.entries(WORDS).map(([label, text]) => (
        <Press key={label} label={label} onPress={() => setWords(text)} />
      ))}
      {words !== undefined &&
        NOTE_SCENES.map((scene) => (
          <NoteCard key={scene.id} sceneId={scene.id} width={300} radius={14} still text={words}>
            {words && first && <NoteText note={{ ...first, text: words, font: null }} on={scene} />}
          </NoteCard>
        ))}
    </View>
  );
}

export const page: GalleryPage = {
  title: 'notes',
  items: [
    { name: 'strips', draw: Strips },
    { name: 'a scene', draw: Card },
    { name: 'how scenes end', draw: Stills },
  ],
};

const styles = StyleSheet.create({
  card: { gap: 8, alignItems: 'center' },
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
});
