import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { measureInFrame, type ScreenRect } from '#/components/measure';
import { useMouseScroll } from '#/components/motion/useMouseScroll';
import { useNearEntries } from '#/components/motion/useNearEntries';
import { useTheme } from '#/components/theme';
import type { NotesFeed, UserNote } from '#/contract/notes';
import type { OnlineFriend } from '#/contract/services';
import type { Convo } from '#/lib/chat/convo';
import { useMyFace } from '#/lib/myFace';
import { useStore } from '#/lib/store';
import { PAINTED_AHEAD } from '#/platform/motion';
import type { Session } from '#/sessionStore';
import { FriendEntry } from './FriendEntry';
import { NoteComposer } from './NoteComposer';
import { noteLikes } from './noteLikes';
import { NoteStripBubble } from './NoteStripBubble';
import { NoteViewer } from './NoteViewer';
import { above, ENTRY_W, StripEntry } from './StripEntry';
import { useBubbleTaps } from './useBubbleTaps';
import { usePulse } from './usePulse';

export interface NotesStripProps {
  token: string;
  session: Session;
  /** In the server's order. */
  presence: readonly OnlineFriend[];
  /** The friends have been loaded: before that, an empty list doesn't mean that there are none. */
  isReady: boolean;
  notes: NotesFeed;
  openThreadWith: (username: string, convo: Convo | null, user: OnlineFriend) => void;
  /** A quiet load shows no sign of itself. */
  loadLists: (quiet: boolean) => unknown;
}

/** Where a popup comes from, and the face it goes into. */
interface Places {
  origin: ScreenRect | null;
  closeOrigin: ScreenRect | null;
}

const NOWHERE: Places = { origin: null, closeOrigin: null };

/** The faces above the chat list with their notes; what is written and read opens out of them. */
export function NotesStrip(props: NotesStripProps) {
  const { token, session, presence, isReady, notes, openThreadWith, loadLists } = props;
  const theme = useTheme();
  const me = session.user;
  const my = useMyFace();
  const likes = noteLikes(token);
  useStore(likes.changes);
  const tap = useBubbleTaps();
  const [bursts, setBursts] = useState<ReadonlyMap<string, number>>(new Map());

  const myFace = useRef<View>(null);
  const myBubble = useRef<View>(null);
  const myPulse = usePulse();
  const [composing, setComposing] = useState({ open: false, ...NOWHERE });

  const [faces] = useState(() => new Map<string, View | null>());
  const friendPulse = usePulse();
  const [pulsing, setPulsing] = useState<string | null>(null);
  /** The note stays known while its card shrinks into the author's face. */
  const [viewing, setViewing] = useState<{ open: boolean; note: UserNote | null } & Places>({
    open: false,
    note: null,
    ...NOWHERE,
  });
  const closeViewer = () => setViewing((now) => ({ ...now, open: false }));

  const strip = useRef<ScrollView>(null);
  useMouseScroll(strip);
  // Kept in a ref: the faces aren't drawn again for a new function.
  const openThread = useRef(openThreadWith);
  useEffect(() => {
    openThread.current = openThreadWith;
  });
  const { drawn, follow } = useNearEntries(presence.length, ENTRY_W);

  function like(note: UserNote) {
    burst(note);
    if (!likes.isLiked(note)) void likes.set(note, true);
  }
  function burst({ author: { user_id } }: UserNote) {
    setBursts((now) => new Map(now).set(user_id, (now.get(user_id) ?? 0) + 1));
  }
  function toggleLike(note: UserNote) {
    const on = !likes.isLiked(note);
    if (on) burst(note);
    void likes.set(note, on);
  }

  async function write() {
    const closeOrigin = await measureInFrame(myFace.current);
    setComposing({ open: true, origin: await measureInFrame(myBubble.current), closeOrigin });
  }
  async function read(note: UserNote, bubble: View | null) {
    const closeOrigin = await measureInFrame(faces.get(note.author.user_id) ?? null);
    setViewing({ open: true, note, origin: await measureInFrame(bubble), closeOrigin });
  }
  const noteOf = (person: OnlineFriend): UserNote | null => {
    const note =
      person.user_id === me.user_id
        ? notes.mine
        : notes.friends.find(({ author }) => author?.user_id === person.user_id);
    return note ? { ...note, author: note.author ?? person } : null;
  };

  const shown = viewing.note;
  return (
    <>
      <ScrollView
        ref={strip}
        horizontal
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={64}
        onScroll={({ nativeEvent }) => follow(nativeEvent)}
        contentContainerStyle={[styles.row, PAINTED_AHEAD]}
      >
        <StripEntry
          name={me.name || 'You'}
          label="Your note"
          action={notes.mine ? 'Your note' : 'Your note, new'}
          faceRef={myFace}
          faceStyle={myPulse.style}
          onPress={write}
          {...my}
        >
          {notes.mine ? (
            <View ref={myBubble} collapsable={false} style={[above.bubble, styles.untouched]}>
              <NoteStripBubble note={notes.mine} />
            </View>
          ) : (
            <View
              ref={myBubble}
              collapsable={false}
              style={[above.pill, styles.pill, { backgroundColor: theme.fill }]}
            >
              <Text style={[styles.pillText, { color: theme.text2 }]}>Note</Text>
            </View>
          )}
        </StripEntry>
        {presence.slice(0, drawn).map((person) => {
          const note = noteOf(person);
          return (
            <FriendEntry
              key={person.user_id}
              person={person}
              note={note}
              liked={note !== null && likes.isLiked(note)}
              burst={bursts.get(person.user_id) ?? 0}
              faceStyle={pulsing === person.user_id ? friendPulse.style : undefined}
              faces={faces}
              onOpen={() => openThread.current(person.username, null, person)}
              onNote={(bubble) =>
                note &&
                tap(
                  person.user_id,
                  () => void read(note, bubble),
                  () => like(note),
                )
              }
            />
          );
        })}
        <View style={{ width: ENTRY_W * Math.max(0, presence.length - drawn) }} />
        {isReady && presence.length === 0 && (
          <Text style={[styles.hint, { color: theme.text3 }]}>
            {"People you follow show up here when they're online or leave a note."}
          </Text>
        )}
      </ScrollView>
      <NoteComposer
        open={composing.open}
        onClose={() => setComposing((now) => ({ ...now, open: false }))}
        token={token}
        current={notes.mine}
        onSaved={() => void loadLists(false)}
        name={me.name}
        origin={composing.origin}
        closeOrigin={composing.closeOrigin}
        measureClose={(answer) => void measureInFrame(myFace.current).then(answer)}
        onSwallowed={() => myPulse.play()}
      />
      <NoteViewer
        open={viewing.open}
        onClose={closeViewer}
        note={shown}
        token={token}
        me={me.username}
        liked={shown !== null && likes.isLiked(shown)}
        onToggleLike={() => shown && toggleLike(shown)}
        onQuickDouble={() => {
          closeViewer();
          if (shown) like(shown);
        }}
        onReplied={() => void loadLists(true)}
        origin={viewing.origin}
        closeOrigin={viewing.closeOrigin}
        measureClose={(answer) => {
          const face = faces.get(shown?.author.user_id ?? '') ?? null;
          void measureInFrame(face).then(answer);
        }}
        onSwallowed={() => {
          setPulsing(shown?.author.user_id ?? null);
          friendPulse.play(() => setPulsing(null));
        }}
      />
    </>
  );
}

const styles = StyleSheet.create({
  // Together with the room at an entry's sides: 12 from the edge to the first face's label, 18 between two of them.
  row: { paddingHorizontal: 3, paddingBottom: 16 },
  untouched: { pointerEvents: 'none' },
  pill: { borderRadius: 12, paddingVertical: 5, alignItems: 'center', pointerEvents: 'none' },
  pillText: { fontSize: 11, fontWeight: '600' },
  hint: { width: 220, marginTop: 40, marginLeft: 9, fontSize: 12.5, lineHeight: 17 },
});
