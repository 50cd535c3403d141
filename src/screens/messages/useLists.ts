import { useEffect, useRef } from 'react';
import { warmScene } from '#/lib/chatScenes';
import { chatList } from '#/lib/chat/list/chatList';
import { useChatList } from '#/lib/chat/list/useChatList';
import { warmChats } from '#/lib/chat/list/warmUp';
import { keepFresh } from '#/lib/profiles/keepFresh';

interface Watching {
  open: boolean;
  /** Another conversation lies over the page. */
  paused: boolean;
  /** Loads again at each change. */
  refreshKey: number;
}

/**
 * Keeps the account's chats fresh while the page is open, and readies those that are opened next. Beneath another
 * conversation the badge's loads are enough.
 */
export function useLists(token: string, { open, paused, refreshKey }: Watching): void {
  const watches = open && !paused;
  const shownKey = useRef(refreshKey);
  useEffect(() => {
    if (!watches) return undefined;
    void chatList(token).load(true);
    return keepFresh(() => chatList(token).loadSoon(true));
  }, [token, watches]);
  useEffect(() => {
    if (shownKey.current === refreshKey) return;
    shownKey.current = refreshKey;
    // Friends and notes come with the next round.
    if (watches) void chatList(token).loadSoon();
  }, [token, watches, refreshKey]);

  // Each new list begins the round again.
  const chats = useChatList(token, (lists) => lists.chats);
  const isEmpty = chats.length === 0;
  useEffect(() => {
    if (!watches || isEmpty) return undefined;
    return warmChats(token, chatList(token).get(), warmScene);
  }, [token, watches, chats, isEmpty]);
}
