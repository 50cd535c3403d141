import { useEffect } from 'react';
import { me } from '#/crypto/state';
import type { ChatRow, DirectChat } from '#/lib/chat/conversation/types';
import type { Peer } from '#/lib/chat/convo';
import { prefetchProfile } from '#/lib/profiles/profileCache';
import { useStore } from '#/lib/store';

const LAST_ROWS = 8;
const MOST = 3;

/** Whose profiles may be opened from a chat: the peer's, and those of the posts that were shared last. */
function nextProfiles(peer: Peer, rows: readonly ChatRow[]): Peer[] {
  const shared = rows
    .slice(-LAST_ROWS)
    .flatMap(({ post, moment }) => [post?.author ?? [], moment?.author ?? []].flat());
  const people = new Map([peer, ...shared].map((person) => [person.user_id, person]));
  people.delete(me() ?? '');
  people.delete('');
  return [...people.values()].slice(0, MOST);
}

/** Gets them ready while the chat is open. */
export function useNextProfiles(open: boolean, token: string, chat: DirectChat): void {
  const peer = useStore(chat, ({ head }) => head.peer);
  const count = useStore(chat, ({ rows }) => rows.length);
  useEffect(() => {
    if (!open) return undefined;
    const timer = setTimeout(() => {
      for (const person of nextProfiles(peer, chat.get().rows)) prefetchProfile(token, person);
    }, 0);
    return () => clearTimeout(timer);
  }, [open, token, peer, chat, count]);
}
