import { useStore } from '#/lib/store';
import { chatList, type ChatLists } from './chatList';

/** Draws again when the picked part of the account's chats changes. */
export function useChatList<T>(token: string, pick: (lists: ChatLists) => T): T {
  return useStore(chatList(token), pick);
}
