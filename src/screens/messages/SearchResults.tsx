import { FlatList, StyleSheet, Text, View } from 'react-native';
import { Empty } from '#/components/page/Empty';
import { Avatar } from '#/components/person/Avatar';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { UserSummary } from '#/contract/user';
import { COMES_LATER, UNREACHED } from '#/lib/unreached';

interface Props {
  people: readonly UserSummary[];
  onPick: (person: UserSummary) => void;
}

export function SearchResults({ people, onPick }: Props) {
  const theme = useTheme();
  return (
    <FlatList
      data={people}
      keyExtractor={(person) => person.user_id}
      keyboardShouldPersistTaps="handled"
      contentContainerStyle={styles.list}
      ListEmptyComponent={<Empty>{people === UNREACHED ? COMES_LATER : 'No one found.'}</Empty>}
      renderItem={({ item: person }) => (
        <Touchable onPress={() => onPick(person)} style={styles.row}>
          <Avatar
            name={person.name}
            size={44}
            avatarKind={person.avatar_kind}
            avatarRef={person.avatar_ref}
            ring={person.ring}
          />
          <View style={styles.texts}>
            <Text numberOfLines={1} style={[styles.name, { color: theme.text }]}>
              {person.name || person.username}
            </Text>
            <Text numberOfLines={1} style={[styles.handle, { color: theme.text2 }]}>
              @{person.username}
            </Text>
          </View>
        </Touchable>
      )}
    />
  );
}

const styles = StyleSheet.create({
  list: { paddingHorizontal: 16, paddingVertical: 8 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 9 },
  // A name in another script begins where all others do.
  texts: { flex: 1, minWidth: 0, alignItems: 'flex-start' },
  name: { fontSize: 15, fontWeight: '600' },
  handle: { fontSize: 13, marginTop: 1 },
});
