import { useEffect, useState } from 'react';
import { FlatList, StyleSheet } from 'react-native';
import { useAim } from '#/components/aim';
import { Empty } from '#/components/page/Empty';
import { SearchField } from '#/components/page/SearchField';
import { Panel } from '#/components/page/Panel';
import { useShown } from '#/components/useShown';
import type { UserSummary } from '#/contract/user';
import { accountInForce } from '#/lib/accountInForce';
import { loadSurely } from '#/lib/serverBack';
import { showToast } from '#/lib/toastBus';
import { COMES_LATER, UNREACHED } from '#/lib/unreached';
import { social } from '#/social';
import { PersonRow } from './PersonRow';
import { useList, usePending, type Loaded } from './useList';

interface Props {
  open: boolean;
  token: string;
  onBack: () => void;
}

const SEARCH_WAIT_MS = 250;

/** The people who never see the user's stories, and a search for more of them. */
export function HideStoryFrom({ open, token, onBack }: Props) {
  const load = (session: string) => social.storyHideList(session).then(({ users }) => users ?? []);
  const { list: hidden, setList: setHidden } = useList(open, token, load);
  const { isPending, during } = usePending();
  const isShown = useShown(open);
  const [text, setText] = useState('');
  if (!open && text) setText('');
  const query = text.trim();
  const found = useSearch(query, token, hidden);

  const hide = (person: UserSummary) =>
    during(person.user_id, async () => {
      await social.storyHideFrom(token, person, true).catch((error: unknown) => {
        // The list shows it, but who has left believes that it has worked.
        if (!isShown.current) showToast(`Couldn't hide your stories from @${person.username}`, 3_200);
        throw error;
      });
      setHidden((held) => [person, ...(held ?? []).filter(({ user_id }) => user_id !== person.user_id)]);
      setText('');
    });
  const unhide = (person: UserSummary) =>
    during(person.user_id, async () => {
      await social.storyHideFrom(token, person, false);
      setHidden((held) => held?.filter(({ user_id }) => user_id !== person.user_id) ?? null);
    });

  const rows = query ? found : hidden;
  const aim = useAim(rows, query);
  const nobody = query
    ? 'No one found.'
    : 'Your stories are visible to everyone who can normally see them. Search above to hide them from someone specific.';
  return (
    <Panel open={open} title="Hide story from" onBack={onBack}>
      <SearchField
        placeholder="Search people to hide your story from"
        value={text}
        onChange={setText}
        height={44}
        style={styles.search}
      />
      <FlatList
        data={rows ?? []}
        keyboardShouldPersistTaps={aim ? 'always' : 'handled'}
        keyExtractor={({ user_id }) => user_id}
        contentContainerStyle={aim}
        ListEmptyComponent={<Empty loading={!rows}>{rows === UNREACHED ? COMES_LATER : nobody}</Empty>}
        renderItem={({ item }) => (
          <PersonRow
            person={item}
            pending={isPending(item.user_id)}
            actionLabel={query ? 'Hide' : 'Unhide'}
            onAction={() => void (query ? hide(item) : unhide(item))}
          />
        )}
      />
    </Panel>
  );
}

/** People by name, without oneself and those who are hidden already; null while one searches. */
function useSearch(query: string, token: string, hidden: Loaded<UserSummary>): Loaded<UserSummary> {
  const [answer, setAnswer] = useState<{ query: string; people: UserSummary[] } | null>(null);
  useEffect(() => {
    if (!query || !token) return undefined;
    let stop = () => {};
    const show = (people: UserSummary[]) => setAnswer({ query, people });
    const timer = setTimeout(() => {
      stop = loadSurely(
        () => social.searchUsers(token, query),
        ({ users }) => show(users ?? []),
        () => show(UNREACHED),
      );
    }, SEARCH_WAIT_MS);
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [query, token]);
  if (answer?.query !== query) return null;
  if (answer.people === UNREACHED) return UNREACHED;
  const known = new Set([accountInForce.get(), ...(hidden ?? []).map(({ user_id }) => user_id)]);
  return answer.people.filter(({ user_id }) => !known.has(user_id));
}

const styles = StyleSheet.create({ search: { marginHorizontal: 16, marginBottom: 8 } });
