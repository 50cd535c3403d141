import { useEffect } from 'react';
import type { ChatRow, DirectChat } from '#/lib/chat/conversation/types';
import { prefetchProfile } from '#/lib/profiles/profileCache';
import { useStore } from '#/lib/store';

const LAST_ROWS = 8;
const MOST = 3;

/** Whose profiles may be opened from a chat: the peer's, and those of the posts that were shared last. */
function nextProfiles(me: string, peer: string, rows: readonly ChatRow[]): string[] {
  const shared = rows
    .slice(-LAST_ROWS)
    .flatMap(({ post, moment }) => [post?.author?.username, moment?.author?.username]);
  const names = new Set([peer, ...shared].filter((name): name is string => !!name && name !== me));
  return [...names].slice(0, MOST);
}

/** Gets them ready while the chat is open. */
export function useNextProfiles(open: boolean, token: string, me: string, chat: DirectChat): void {
  const peer = useStore(chat, ({ head }) => head.peer.username);
  const count = useStore(chat, ({ rows }) => rows.length);
  useEffect(() => {
    if (!open) return undefined;
    const timer = setTimeout(() => {
      for (const name of nextProfiles(me, peer, chat.get().rows)) prefetchProfile(token, name);
    }, 0);
    return () => clearTimeout(timer);
  }, [open, token, me, peer, chat, count]);
}
