import { useEffect, useRef, useState } from 'react';
import { Animated, Easing, StyleSheet, Text, View } from 'react-native';
import { Avatar } from '#/components/person/Avatar';
import { Touchable } from '#/components/Touchable';
import type { GroupMember } from '#/contract/chat';
import { memo } from '#/lib/memo';
import { NATIVE } from '#/platform/motion';

interface Props {
  people: readonly GroupMember[];
  color: string;
  ringColor: string;
  /** Behind the words, on scenes and photos. */
  ground?: string;
}

const MOST_FACES = 6;
const FACE = 16;
const COMES = { apart: 75, duration: 240, easing: Easing.out(Easing.cubic) };
const GOES = { apart: 60, duration: 190, easing: Easing.in(Easing.cubic) };

/** Who has read up to a message; a tap tells their names. */
export const SeenRow = memo(function SeenRow({ people, color, ringColor, ground }: Props) {
  const [open, setOpen] = useState(false);
  const { drawn, moveOf } = useLines(people, open);
  if (people.length === 0) return null;
  const names = people.map(nameOf).join(', ');
  return (
    <View style={styles.place}>
      <Touchable
        label={`Seen by ${names}`}
        aria-expanded={open}
        reach={8}
        onPress={() => setOpen(!open)}
        style={styles.faces}
      >
        {people.slice(0, MOST_FACES).map((person, index) => (
          <View
            key={person.user_id}
            style={[styles.face, { borderColor: ringColor }, index > 0 && styles.over]}
          >
            <Face person={person} />
          </View>
        ))}
        {people.length > MOST_FACES && (
          <Text style={[styles.more, { color, backgroundColor: ground }]}>+{people.length - MOST_FACES}</Text>
        )}
      </Touchable>
      {drawn &&
        people.map((person) => (
          <Animated.View key={person.user_id} style={[styles.line, moveOf(person.user_id)]}>
            <Text numberOfLines={1} style={[styles.name, { color, backgroundColor: ground }]}>
              {nameOf(person)}
            </Text>
            <Face person={person} />
          </Animated.View>
        ))}
    </View>
  );
});

const nameOf = ({ name, username }: GroupMember) => name || username;

function Face({ person }: { person: GroupMember }) {
  return (
    <Avatar name={nameOf(person)} size={FACE} avatarKind={person.avatar_kind} avatarRef={person.avatar_ref} />
  );
}

/** The names come and go one after another. */
function useLines(people: readonly GroupMember[], open: boolean) {
  const [values] = useState(() => new Map<string, Animated.Value>());
  const [drawn, setDrawn] = useState(open);
  if (open && !drawn) setDrawn(true);
  const latest = useRef(people);
  useEffect(() => {
    latest.current = people;
  });
  useEffect(() => {
    const lines = latest.current.flatMap(({ user_id }) => values.get(user_id) ?? []);
    const { apart, ...motion } = open ? COMES : GOES;
    if (open) for (const line of lines) line.setValue(0);
    const run = Animated.stagger(
      apart,
      lines.map((line) =>
        Animated.timing(line, { toValue: open ? 1 : 0, ...motion, useNativeDriver: NATIVE }),
      ),
    );
    run.start(({ finished }) => finished && !open && setDrawn(false));
    return () => run.stop();
  }, [open, values]);
  return {
    drawn,
    moveOf(id: string) {
      const value = values.get(id) ?? new Animated.Value(open ? 1 : 0);
      values.set(id, value);
      const translateY = value.interpolate({ inputRange: [0, 1], outputRange: [14, 0] });
      return { opacity: value, transform: [{ translateY }] };
    },
  };
}

const styles = StyleSheet.create({
  place: { alignItems: 'flex-end', marginTop: 3, marginRight: 2, gap: 3 },
  faces: { flexDirection: 'row', alignItems: 'center' },
  face: { borderWidth: 1.5, borderRadius: (FACE + 3) / 2 },
  over: { marginLeft: -5 },
  more: { fontSize: 10.5, fontWeight: '700', marginLeft: 2, paddingHorizontal: 4, borderRadius: 7 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  name: {
    maxWidth: 200,
    fontSize: 11.5,
    fontWeight: '600',
    paddingHorizontal: 6,
    paddingVertical: 1,
    borderRadius: 8,
    overflow: 'hidden',
  },
});
