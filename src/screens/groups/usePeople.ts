import { useEffect, useState } from 'react';
import type { FollowListUser } from '#/contract/people';
import type { Peer } from '#/lib/chat/convo';
import { loadSurely } from '#/lib/serverBack';
import { UNREACHED } from '#/lib/unreached';
import { social } from '#/social';

const TYPED_MS = 250;

/**
 * Whom the user follows, then who follows the user, each once; null while they load for the first time, `UNREACHED`
 * when that failed.
 */
export function usePeople(token: string, me: Peer, query: string, excluded: readonly string[]) {
  const [people, setPeople] = useState<FollowListUser[] | null>(null);
  const [loading, setLoading] = useState(true);
  const { username, user_id } = me;
  const wanted = query.trim();
  // As a text: callers make a new list with each drawing.
  const without = excluded.join(',');

  useEffect(() => {
    let stop = () => {};
    function show(found: FollowListUser[]) {
      setPeople(found);
      setLoading(false);
    }
    async function load() {
      setLoading(true);
      const found = await find(token, { username, user_id }, wanted);
      const hidden = new Set(without.split(','));
      return found.filter(({ user_id }) => !hidden.has(user_id));
    }
    const begin = () => (stop = loadSurely(load, show, () => show(UNREACHED)));
    const timer = setTimeout(begin, wanted ? TYPED_MS : 0);
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [token, username, user_id, wanted, without]);
  return { people, loading };
}

async function find(token: string, me: Peer, query: string): Promise<FollowListUser[]> {
  const lists = await Promise.all([
    social.followList(token, me, 'following', query),
    social.followList(token, me, 'followers', query),
  ]);
  const others = lists.flatMap(({ users }) => users ?? []).filter((user) => !user.is_me);
  return others.filter(
    (user, index) => others.findIndex(({ user_id }) => user_id === user.user_id) === index,
  );
}
