import type { DmChat, GroupChat } from '#/contract/chat';
import type { OwnMessage } from '#/lib/chat/conversation/adapter';
import { peerName } from '#/lib/chat/convo';
import { shorten } from '#/shared/cutText';
import { gifPreviewText } from '#/shared/gifToken';
import { QUOTE_LABELS } from '#/shared/quoteLabels';

export type Chat = DmChat | GroupChat;

/** One line of the list. */
export interface ChatLine {
  key: string;
  chat: Chat;
  pinned: boolean;
}

const PREVIEW_UNITS = 70;

export function isGroup(chat: Chat): chat is GroupChat {
  return 'group_id' in chat;
}

export function idOf(chat: Chat): string {
  return isGroup(chat) ? chat.group_id : chat.thread_id;
}

export function titleOf(chat: Chat): string {
  return isGroup(chat) ? chat.name : peerName(chat.user);
}

/** Pinned ones first, then the newest; whatever is equal keeps its order. */
export function chatLines(
  chats: readonly DmChat[],
  groups: readonly GroupChat[],
  groupPins: readonly string[],
): ChatLine[] {
  const lines = [
    ...chats.map((chat) => lineOf(chat, chat.pinned)),
    ...groups.map((chat) => lineOf(chat, groupPins.includes(chat.group_id))),
  ];
  return lines.sort(
    (one, other) => Number(other.pinned) - Number(one.pinned) || other.chat.last_at - one.chat.last_at,
  );
}

export function lineOf(chat: Chat, pinned = false): ChatLine {
  return { key: idOf(chat), chat, pinned };
}

/** What waits to be read, as far as the user wants to be told. */
export function newsIn({ unread, muted_msgs }: Chat): number {
  return muted_msgs ? 0 : unread;
}

/** `unsent`: what waits for its author in the chat. */
export function secondLine(chat: Chat, unsent?: Pick<OwnMessage, 'kind' | 'text'>): string {
  if (unsent) return `Not sent: ${QUOTE_LABELS.get(unsent.kind) ?? cut(unsent.text)}`;
  const news = newsIn(chat);
  if (news > 4) return '4+ new messages';
  if (news > 0) return news === 1 ? '1 new message' : `${news} new messages`;
  return chat.preview || (isGroup(chat) && lastOf(chat)) || 'Say hi 👋';
}

/** For servers that leave the making of this line to the app. */
function lastOf({ last }: GroupChat): string {
  if (!last?.text) return '';
  return `${last.from === 'me' ? 'You' : last.name}: ${cut(last.text)}`;
}

const cut = (text: string) => shorten(gifPreviewText(text), PREVIEW_UNITS);
