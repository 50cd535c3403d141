import { useCallback, useState, type ReactNode } from 'react';
import { ActivityIndicator, FlatList, StyleSheet, Text } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useAim } from '#/components/aim';
import { useKeyboardHeight } from '#/components/page/keyboard';
import { SearchField } from '#/components/page/SearchField';
import { PersonTile } from '#/components/person/PersonTile';
import { useTheme } from '#/components/theme';
import type { UserSummary } from '#/contract/user';
import type { Peer } from '#/lib/chat/convo';
import { COMES_LATER, UNREACHED } from '#/lib/unreached';
import { useFrameSize } from '#/platform/window';
import { usePeople } from './usePeople';

/** By user id. */
export type Picked = Readonly<Record<string, UserSummary>>;

export function toggled(picked: Picked, person: UserSummary): Picked {
  const { [person.user_id]: held, ...others } = picked;
  return held ? others : { ...picked, [person.user_id]: person };
}

interface Props {
  token: string;
  /** The signed-in user's. */
  me: Peer;
  /** Never offered. */
  excludeIds?: readonly string[];
  selected: Picked;
  onToggle: (person: UserSummary) => void;
  /** Above the search field. */
  header?: ReactNode;
}

const COLUMNS = 3;
const SIDE = 8;
const NOBODY: readonly string[] = [];

/** A searchable grid of the people around the user. */
export function PeoplePicker({ token, me, excludeIds = NOBODY, selected, onToggle, header }: Props) {
  const theme = useTheme();
  const { width } = useFrameSize();
  const { bottom } = useSafeAreaInsets();
  const keyboard = useKeyboardHeight();
  const [query, setQuery] = useState('');
  const { people, loading } = usePeople(token, me, query, excludeIds);
  const aim = useAim(people);
  const tile = Math.floor((width - 2 * SIDE) / COLUMNS);
  const renderItem = useCallback(
    ({ item }: { item: UserSummary }) => (
      <PersonTile user={item} selected={item.user_id in selected} onToggle={onToggle} width={tile} />
    ),
    [selected, onToggle, tile],
  );
  const hint = query.trim()
    ? 'No one found.'
    : 'No one to add yet — people who follow you, or whom you follow, show up here.';
  return (
    <FlatList
      data={people ?? []}
      numColumns={COLUMNS}
      keyExtractor={({ user_id }) => user_id}
      renderItem={renderItem}
      keyboardShouldPersistTaps={aim ? 'always' : 'handled'}
      columnWrapperStyle={[styles.line, aim]}
      contentContainerStyle={{ paddingBottom: keyboard + bottom + 16 }}
      ListHeaderComponent={
        <>
          {header}
          <SearchField
            value={query}
            placeholder="Search your followers and following"
            onChange={setQuery}
            height={40}
            fontSize={14.5}
            style={styles.search}
          />
        </>
      }
      ListEmptyComponent={
        loading ? (
          <ActivityIndicator color={theme.text2} accessibilityLabel="Loading" style={styles.loading} />
        ) : (
          <Text style={[styles.hint, { color: theme.text2 }]}>
            {people === UNREACHED ? COMES_LATER : hint}
          </Text>
        )
      }
    />
  );
}

const styles = StyleSheet.create({
  line: { paddingHorizontal: SIDE },
  search: { marginHorizontal: 16, marginTop: 8, marginBottom: 10 },
  loading: { marginTop: 30 },
  hint: { marginTop: 30, paddingHorizontal: 40, textAlign: 'center', fontSize: 14, lineHeight: 20 },
});
