import type { DmFlags } from '#/contract/dm';
import type { DmChat, GroupChat } from '#/contract/chat';
import { directCleared, groupCleared } from '#/lib/chat/conversation/open';
import { chatList } from '#/lib/chat/list/chatList';
import { createQueue } from '#/lib/queue';
import { showToast } from '#/lib/toastBus';
import { social } from '#/social';
import { idOf, isGroup, type Chat } from './chatRows';

const TOAST_MS = 1_800;
const REFUSED_MS = 2_200;
const EMPTIED = { preview: '', last: null, unread: 0 };

// Every change below shows at once. When the server refuses it, the list is as it was, and the user is told.

export function setPinned(token: string, chat: DmChat, pinned: boolean): Promise<boolean> {
  return flag(token, chat, { pinned });
}

export function setCallsMuted(token: string, chat: DmChat, muted_calls: boolean): Promise<boolean> {
  tellMute('Calls', muted_calls);
  return flag(token, chat, { muted_calls });
}

export function setMuted(token: string, chat: Chat, muted_msgs: boolean): Promise<boolean> {
  if (isGroup(chat)) return muteGroup(token, chat.group_id, muted_msgs);
  tellMute('Notifications', muted_msgs);
  return flag(token, chat, { muted_msgs });
}

/** Called also from inside the group's chat. */
export function muteGroup(token: string, groupId: string, muted_msgs: boolean): Promise<boolean> {
  tellMute('Notifications', muted_msgs);
  return change(token, groupId, { muted_msgs }, () =>
    inTurn(groupId, () => social.groupSilence(token, groupId, muted_msgs)),
  );
}

/** Off the list, until the next message. */
export async function removeChat(token: string, chat: DmChat): Promise<void> {
  const { thread_id } = chat;
  const until = chatList(token).newestIn(thread_id);
  if (await change(token, thread_id, null, () => social.dmFlag(token, thread_id, { hidden: true, until })))
    chatList(token).setPreview(thread_id, null);
}

export async function leaveGroup(token: string, chat: GroupChat): Promise<void> {
  const { group_id } = chat;
  if (await change(token, group_id, null, () => social.groupLeave(token, group_id)))
    groupCleared(token, group_id);
}

export async function clearChat(token: string, chat: Chat): Promise<void> {
  const forget = () =>
    isGroup(chat) ? groupCleared(token, chat.group_id) : directCleared(token, chat.user.user_id);
  const until = chatList(token).newestIn(idOf(chat));
  forget();
  const cleared = await change(
    token,
    idOf(chat),
    isGroup(chat) ? EMPTIED : { ...EMPTIED, last_text: '' },
    () =>
      isGroup(chat)
        ? social.groupClear(token, chat.group_id, until)
        : social.dmFlag(token, chat.thread_id, { clear: true, until }),
  );
  // A load that was under way may have brought the messages back to this phone.
  if (cleared) forget();
}

function tellMute(what: string, on: boolean): void {
  showToast(`${what} ${on ? 'muted' : 'unmuted'}`, TOAST_MS);
}

function flag(token: string, { thread_id }: DmChat, flags: DmFlags): Promise<boolean> {
  return change(token, thread_id, flags, () =>
    inTurn(thread_id, () => social.dmFlag(token, thread_id, flags)),
  );
}

const turns = new Map<string, ReturnType<typeof createQueue>>();

/** One request at a time for each chat: a slow one must not win over the next press. */
function inTurn(id: string, send: () => Promise<unknown>): Promise<unknown> {
  const queue = turns.get(id) ?? createQueue();
  turns.set(id, queue);
  return queue(send);
}

async function change(
  token: string,
  id: string,
  patch: Partial<DmChat> | Partial<GroupChat> | null,
  send: () => Promise<unknown>,
): Promise<boolean> {
  try {
    await chatList(token).change(id, patch, send);
    return true;
  } catch {
    showToast("Couldn't change that — try again", REFUSED_MS);
    return false;
  }
}
