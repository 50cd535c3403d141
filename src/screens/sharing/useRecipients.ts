import { useEffect, useState } from 'react';
import type { UserSummary } from '#/contract/user';
import { accountInForce } from '#/lib/accountInForce';
import type { Peer } from '#/lib/chat/convo';
import { useStore } from '#/lib/store';
import { UNREACHED } from '#/lib/unreached';
import { social } from '#/social';

export type Recipient = UserSummary & { is_me?: boolean };

const SEARCH_WAIT_MS = 260;
const AGAIN_MS = 4000;
/** What an opening shows until the lists have come, by user id. */
const lastSeen = new Map<string, Recipient[]>();

/** Whom the user follows and who follows them, once each, and the user in front. */
export function recipientsOf(
  me: Peer,
  query: string,
  followers: readonly UserSummary[],
  following: readonly UserSummary[],
): Recipient[] {
  const people = new Map([...followers, ...following].map((person) => [person.user_id, person]));
  const name = (person: UserSummary) => person.name || person.username;
  const sorted = [...people.values()].sort((a, b) => name(a).localeCompare(name(b)));
  const asked = query.toLowerCase();
  const isMe = 'you'.includes(asked) || me.username.toLowerCase().includes(asked);
  const own = { ...me, name: 'You', is_me: true } as Recipient;
  return isMe ? [own, ...sorted] : sorted;
}

/** null until there is something to show, `UNREACHED` when that failed. */
export function useRecipients(open: boolean, token: string, username: string, query: string) {
  const user_id = useStore(accountInForce) ?? '';
  const [people, setPeople] = useState<Recipient[] | null>(() => lastSeen.get(user_id) ?? null);
  const [answered, setAnswered] = useState<string | null>(null);
  useEffect(() => {
    if (!open || !token || !username) return undefined;
    let wanted = true;
    const me = { username, user_id };
    const load = async () => {
      const ask = (kind: 'followers' | 'following') => social.followList(token, me, kind, query);
      try {
        const [followers, following] = await Promise.all([ask('followers'), ask('following')]);
        const found = recipientsOf(me, query, followers.users ?? [], following.users ?? []);
        if (!query) lastSeen.set(user_id, found);
        if (wanted) setPeople(found);
      } catch {
        // Without a search, the people who were shown last stay.
        if (wanted) {
          setPeople((held) => (query ? UNREACHED : (lastSeen.get(user_id) ?? held ?? UNREACHED)));
          timer = setTimeout(() => void load(), AGAIN_MS);
        }
      }
      if (wanted) setAnswered(query);
    };
    let timer = setTimeout(() => void load(), query ? SEARCH_WAIT_MS : 0);
    return () => {
      wanted = false;
      clearTimeout(timer);
    };
  }, [open, token, username, user_id, query]);
  return { people, isLoading: !people || (people.length === 0 && answered !== query) };
}
