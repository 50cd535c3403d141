/*
 * Searches and filters the accounts for administrators and lists them page by page. usePeople
 * holds the search, the filter and the rows, and PeopleTab draws them and sends input back through
 * the setters. A change of text, filter or token, or the tab being shown, starts the list over
 * after a short wait. "Show more" appends to the rows already held. Loads may overlap, so each
 * takes a number and only the newest may change the state.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { FlatList, StyleSheet, Text, TextInput, View } from 'react-native';
import { Empty } from '#/components/page/Empty';
import { useKeyboardHeight } from '#/components/page/keyboard';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import type { AdminUserRow } from '#/contract/admin';
import { openAdminActions } from '#/lib/adminSession';
import { agoText } from '#/lib/agoText';
import { errorText } from '#/lib/errorText';
import { fromLeft } from '#/lib/fromLeft';
import type { Peer } from '#/lib/chat/convo';
import { PullRefresh } from '#/platform/pullRefresh';
import { social } from '#/social';
import { Chip, Chips } from './pieces';

export type PeopleFilter = 'all' | 'restricted' | 'suspended';

const FILTERS = [
  ['all', 'All'],
  ['restricted', 'Restricted'],
  ['suspended', 'Suspended'],
] as const;
/**
 * Counts from the last change while there is search text, so that typing a name does not ask the
 * server at each letter.
 */
const SEARCH_WAIT_MS = 300;

interface Found {
  /**
   * Null until the first load has ended, which the tab shows as loading; an empty array means an
   * answer without people, or a failed first page.
   */
  people: AdminUserRow[] | null;
  total: number;
  more: boolean;
  /** Why the list is empty. Not the console's own text, which the next load of anything removes. */
  failure: string;
}

/** Held by the console, so that a search is still there at the next visit. */
export function usePeople(token: string, shown: boolean, setError: (text: string) => void) {
  const [text, setText] = useState('');
  const [filter, setFilter] = useState<PeopleFilter>('all');
  const [found, setFound] = useState<Found>({ people: null, total: 0, more: false, failure: '' });
  const [busy, setBusy] = useState(false);
  /** Counts the loads: the answer to an older search or filter changes nothing. */
  const run = useRef(0);

  // Without held rows it loads the first page and replaces the list; with them it asks for what
  // follows and appends. Without a token it does nothing, and the effect below runs again once one
  // arrives.
  async function load(held: AdminUserRow[] = []) {
    if (!token) return;
    // Taken before the request goes out, so a later call makes this one outdated at once, even if
    // its answer comes back last.
    const mine = ++run.current;
    setBusy(true);
    setError('');
    try {
      // The number of held rows is the offset: with 40 rows on screen the server is asked to go on
      // from 40.
      const reply = await social.adminUsers(token, text.trim(), filter, held.length);
      // An outdated load leaves without clearing busy, because the newer one is still running and
      // will clear it.
      if (mine !== run.current) return;
      // The server's list can shift between two pages, so a person may arrive twice. Rows are
      // keyed by user_id, and a repeated key would confuse the list, so those already held are
      // dropped.
      const known = new Set(held.map(({ user_id }) => user_id));
      const fresh = (reply.users ?? []).filter(({ user_id }) => !known.has(user_id));
      const people = [...held, ...fresh];
      setFound({ people, total: reply.total, more: reply.has_more === true, failure: '' });
    } catch (reason) {
      if (mine !== run.current) return;
      const failure = errorText(reason, 'Could not load people');
      setError(failure);
      // If a later page fails, the rows on screen stay and just the error is shown. A failed first
      // page sets an empty array, not null, so that the list stops showing itself as loading.
      if (held.length === 0) setFound({ people: [], total: 0, more: false, failure });
    }
    setBusy(false);
  }
  // An effect event sees the text and filter of the latest render, so load need not be a
  // dependency; as a new function at each render, it would make the effect run every time.
  const first = useEffectEvent(() => void load());
  useEffect(() => {
    if (!shown) return undefined;
    // An empty search has no typing to wait for, so opening the tab or clearing the field loads
    // without the delay. With text in the field, a change of filter waits the 300 ms too.
    const timer = setTimeout(() => first(), text ? SEARCH_WAIT_MS : 0);
    // Each further letter cancels the load still waiting. A request already sent is not cancelled;
    // its answer is dropped by the run number.
    return () => clearTimeout(timer);
  }, [shown, text, filter, token]);

  return {
    ...found,
    text,
    setText,
    filter,
    setFilter,
    busy,
    // Starts again at the first page, so rows added by "Show more" are gone until asked for again.
    reload: () => void load(),
    loadMore: () => {
      // A second load would outdate the one under way and its answer would be lost, so nothing
      // starts while one is running.
      if (!busy) void load(found.people ?? []);
    },
  };
}

/**
 * The state comes from the caller, who runs usePeople, so this component can unmount without
 * losing the search.
 */
interface Props {
  found: ReturnType<typeof usePeople>;
  error: string;
  onOpenProfile: (person: Peer) => void;
}

export function PeopleTab({ found, error, onOpenProfile }: Props) {
  const theme = useTheme();
  const keyboard = useKeyboardHeight();
  const { people, total, failure } = found;
  // A total of 1 gives "1 person", 0 gives "0 people". After a failure the total is a mere
  // placeholder, so it is not shown as a count.
  const known = failure ? 'Not loaded' : `${total} ${total === 1 ? 'person' : 'people'}`;
  const count = people ? known : 'Loading…';
  // An error has two places: with no rows it fills the empty list, and with rows it stands below
  // them, so a failed "Show more" does not hide what was loaded.
  return (
    <>
      <TextInput
        accessibilityLabel="Search username or name"
        placeholder="Search username or name"
        placeholderTextColor={theme.text3}
        autoCapitalize="none"
        autoCorrect={false}
        value={found.text}
        onChangeText={found.setText}
        style={[styles.search, { color: theme.text, backgroundColor: theme.card }]}
      />
      <Chips>
        {FILTERS.map(([key, label]) => (
          <Chip
            key={key}
            label={label}
            selected={key === found.filter}
            onPress={() => found.setFilter(key)}
          />
        ))}
      </Chips>
      <Text style={[styles.count, { color: theme.text3 }]}>
        {`${count} · tap a name to open their profile, Manage to restrict or suspend`}
      </Text>
      <FlatList
        data={people ?? []}
        keyExtractor={({ user_id }) => user_id}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={{ paddingBottom: 40 + keyboard }}
        refreshControl={<PullRefresh refreshing={false} onRefresh={found.reload} />}
        ListEmptyComponent={<Empty loading={!people}>{failure || error || 'Nobody found.'}</Empty>}
        ListFooterComponent={
          <>
            {error && people?.length ? (
              <Text style={[styles.error, { color: theme.notify }]}>{error}</Text>
            ) : null}
            {found.more && (
              <Touchable
                disabled={found.busy}
                onPress={found.loadMore}
                style={[styles.more, { backgroundColor: theme.fill }]}
              >
                <Text style={[styles.moreText, { color: theme.text }]}>
                  {found.busy ? 'Loading…' : 'Show more'}
                </Text>
              </Touchable>
            )}
          </>
        }
        renderItem={({ item }) => (
          <Person person={item} onOpen={() => onOpenProfile(item)} onChanged={found.reload} />
        )}
      />
    </>
  );
}

interface PersonProps {
  person: AdminUserRow;
  onOpen: () => void;
  /**
   * Handed on as onDone of the admin actions; the list passes its reload here, so a new suspension
   * or time-out shows up in the row.
   */
  onChanged: () => void;
}

function Person({ person, onOpen, onChanged }: PersonProps) {
  const theme = useTheme();
  // An account can be both banned and restricted; the row then says SUSPENDED alone, as RESTRICTED
  // is drawn only when banned is not set.
  const { user_id, username, name, created_at, banned, restricted } = person;
  // Two separate touch areas: the texts open the profile, and the button opens the admin actions
  // for this account.
  return (
    <View style={styles.row}>
      <Touchable onPress={onOpen} style={styles.texts}>
        <Text numberOfLines={1} style={[styles.username, { color: theme.text }]}>
          @{username}
        </Text>
        <Text numberOfLines={1} style={[styles.small, { color: theme.text2 }]}>
          {fromLeft(`${name ? `${name}  ·  ` : ''}joined ${agoText(created_at)}`)}
        </Text>
        {banned && <Text style={[styles.state, { color: theme.notify }]}>SUSPENDED</Text>}
        {!banned && restricted && <Text style={[styles.state, styles.amber]}>RESTRICTED</Text>}
      </Touchable>
      <Touchable
        label={`Manage ${username}`}
        reach={6}
        onPress={() => openAdminActions({ kind: 'user', username, user_id, onDone: onChanged })}
        style={[styles.manage, { borderColor: theme.hairline }]}
      >
        <Text style={[styles.managoText, { color: theme.text }]}>Manage</Text>
      </Touchable>
    </View>
  );
}

const styles = StyleSheet.create({
  search: {
    height: 44,
    borderRadius: 22,
    marginHorizontal: 16,
    marginTop: 4,
    paddingHorizontal: 16,
    fontSize: 15,
  },
  count: { fontSize: 12, lineHeight: 17, marginHorizontal: 18, marginBottom: 6 },
  error: { fontSize: 14, marginHorizontal: 18, marginTop: 10 },
  more: { alignSelf: 'center', borderRadius: 20, paddingHorizontal: 24, paddingVertical: 11, marginTop: 14 },
  moreText: { fontSize: 14, fontWeight: '700' },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 18 },
  texts: { flex: 1, paddingVertical: 10 },
  username: { fontSize: 15, fontWeight: '700' },
  small: { fontSize: 12.5, marginTop: 2 },
  state: { fontSize: 11, fontWeight: '800', letterSpacing: 0.4, marginTop: 3 },
  amber: { color: '#d98200' },
  manage: { borderWidth: 1, borderRadius: 10, paddingHorizontal: 12, paddingVertical: 7 },
  managoText: { fontSize: 13, fontWeight: '600' },
});
