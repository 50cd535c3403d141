import { useEffect, useRef } from 'react';
import { warmScene } from '#/lib/chatScenes';
import { chatList } from '#/lib/chat/list/chatList';
import { useChatList } from '#/lib/chat/list/useChatList';
import { warmChats } from '#/lib/chat/list/warmUp';

interface Watching {
  open: boolean;
  /** Another conversation lies over the page. */
  paused: boolean;
  /** Loads again at each change. */
  refreshKey: number;
}

const EVERY_MS = 5_000;

/** Keeps the account's chats fresh while the page is open, and readies those that are opened next. */
export function useLists(token: string, { open, paused, refreshKey }: Watching): void {
  const watches = open && !paused;
  const shownKey = useRef(refreshKey);
  useEffect(() => {
    if (open) void chatList(token).load(true);
  }, [token, open]);
  useEffect(() => {
    if (shownKey.current === refreshKey) return;
    shownKey.current = refreshKey;
    if (open) void chatList(token).loadSoon(true);
  }, [token, open, refreshKey]);
  useEffect(() => {
    if (!watches) return undefined;
    const timer = setInterval(() => void chatList(token).loadSoon(true), EVERY_MS);
    return () => clearInterval(timer);
  }, [token, watches]);

  // Each new list begins the round again.
  const chats = useChatList(token, (lists) => lists.chats);
  const isEmpty = chats.length === 0;
  useEffect(() => {
    if (!watches || isEmpty) return undefined;
    return warmChats(token, chatList(token).get(), warmScene);
  }, [token, watches, chats, isEmpty]);
}
