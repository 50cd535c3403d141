import { forgetPages } from '#/api/heldPages';
import { social } from '#/social';
import { NoAnswer } from '../../insist';
import { onServerBack } from '../../serverBack';
import { watchDrafts } from '../../unsavedWork';
import type { Convo } from '../convo';
import { chatList, forgetChatList } from '../list/chatList';
import { dropThreadCache, forgetThreads, groupThreadKey, threadKey } from '../threadCache';
import { givenUpChats } from './aside';
import { directAdapter } from './direct';
import { forgetDrafts } from './draft';
import { createConversation, type Engine } from './engine';
import { groupAdapter } from './group';
import { forgetOwn, restored, unsentChats, unsentNow } from './outbox';
import { tellUntold } from './tell';
import type { DirectChat, DirectHead, GroupChat, GroupHead } from './types';

/** Chats that nobody looks at stay in memory up to this number of each kind. */
const KEPT = 30;

/** Whose chats they are. */
export interface Account {
  token: string;
  username: string;
}

const direct = createShelf<DirectHead>();
const groups = createShelf<GroupHead>();
watchDrafts(() => [direct, groups].some((shelf) => shelf.some((chat) => chat.hasDraft())));

/**
 * The chat with a person: the same engine for all who ask, whichever screens come and go. In a screen:
 *
 *     const chat = directChat({ token, username: meUsername }, convo);
 *     const { rows, head, phase } = useStore(chat);
 *     useLayoutEffect(() => chat.open(), [chat]);
 */
export function directChat(
  { token, username }: Account,
  convo: Pick<Convo, 'thread_id' | 'user' | 'block'>,
): DirectChat {
  const key = threadKey(token, convo.user.user_id);
  return direct.get(key, () => createConversation(directAdapter(token, username, convo)));
}

export function groupChat(account: Account, groupId: string): GroupChat {
  return groupEngine(account, groupId);
}

function groupEngine({ token, username }: Account, groupId: string): Engine<GroupHead> {
  const key = groupThreadKey(token, groupId);
  return groups.get(key, () => createConversation(groupAdapter(token, username, groupId)));
}

/**
 * Sends what the last run of the app couldn't, or takes it back, without opening the chats: people's as soon as they are
 * listed. Tells what has failed since the account was last in force. Answers the function that gives it up.
 */
export function sendLeftovers({ token, username }: Account): () => void {
  tellUntold(token);
  const list = chatList(token);
  const prefix = threadKey(token, '');
  const left = new Set<string>();
  let stopped = false;
  const resume = (key: string, convo: Pick<Convo, 'thread_id' | 'user' | 'block'>) => {
    const chat = direct.get(key, () => createConversation(directAdapter(token, username, convo)));
    if (convo.thread_id) chat.patchHead({ threadId: convo.thread_id });
    chat.resume();
  };
  const look = () => {
    const { chats, requests, ready } = list.get();
    for (const row of [...chats, ...requests]) {
      const key = threadKey(token, row.user.user_id);
      if (left.delete(key)) resume(key, row);
    }
    if (!ready) return;
    for (const key of left) if (left.delete(key)) void seek(key);
  };
  /** Looks for a chat that isn't listed: this was the first message to somebody, or the chat was taken off the list. */
  async function seek(key: string): Promise<void> {
    const user_id = key.slice(prefix.length);
    try {
      const found = await social.dmPeek(token, { username: '', user_id }, 1);
      // Messages go out by themselves only once there is a chat.
      const { thread_id, user, block } = found.thread_id ? found : await social.dmOpen(token, found.user);
      if (!stopped) resume(key, { thread_id, user, block });
    } catch (error) {
      if (error instanceof NoAnswer) left.add(key);
    }
  }
  const ofGroups = groupThreadKey(token, '');
  function add(key: string) {
    if (key.startsWith(prefix)) left.add(key);
    else if (key.startsWith(ofGroups)) groupEngine({ token, username }, key.slice(ofGroups.length)).resume();
  }
  const stops = [
    list.subscribe(look),
    onServerBack(look),
    restored.on((key) => {
      add(key);
      look();
    }),
  ];
  void Promise.all([unsentChats(token), givenUpChats(token)]).then(([unsent, givenUp]) => {
    if (stopped) return;
    [...unsent, ...givenUp].forEach(add);
    look();
  });
  return () => {
    stopped = true;
    for (const stop of stops) stop();
  };
}

/**
 * Whether something would be lost if the account left this phone. What was meant for a group that its author has left,
 * or that is no more, is lost already. `withFields`: also texts that came back to their field.
 */
export function hasUnsent(token: string, withFields = false): boolean {
  const list = chatList(token);
  const there = new Set(list.get().groups.map(({ group_id }) => groupThreadKey(token, group_id)));
  const ofGroups = groupThreadKey(token, '');
  const isGone = (key: string) => list.isWhole() && key.startsWith(ofGroups) && !there.has(key);
  return unsentNow(token, withFields).some((key) => !isGone(key));
}

/** Something in a chat changed: if it is open, it loads, and the answer is true. */
export function directChanged(token: string, threadId: string): boolean {
  return direct.some((chat) => chat.token === token && chat.get().head.threadId === threadId && chat.news());
}

export function groupChanged(token: string, groupId: string): boolean {
  return groups.some((chat) => chat.key === groupThreadKey(token, groupId) && chat.news());
}

/** The messages were cleared away, or the chat is left: nothing of them shows again, here or in the list. */
export function directCleared(token: string, userId: string): void {
  clear(threadKey(token, userId));
}

export function groupCleared(token: string, groupId: string): void {
  clear(groupThreadKey(token, groupId));
}

function clear(key: string): void {
  dropThreadCache(key);
  for (const shelf of [direct, groups]) shelf.some((chat) => chat.key === key && chat.clear());
}

/**
 * The session is over: nothing of it is sent or shown any more. What was unsent waits for the next session of the
 * `heir`, its user; without one it is dropped, as the user logged out. Settles when all of this is done.
 */
export async function forgetChats(token: string, heir?: string): Promise<void> {
  for (const shelf of [direct, groups]) shelf.drop((chat) => chat.token === token);
  forgetChatList(token);
  forgetThreads();
  forgetPages(token);
  // Drafts are inherited first: a text that comes back after them empties the one it was sent from.
  await forgetDrafts(token, heir);
  await forgetOwn(token, heir);
}

/** Whether a recording waits in a chat of any account for its next opening. */
export function hasTakes(): boolean {
  return [direct, groups].some((shelf) => shelf.some((chat) => chat.hasTake()));
}

/** Picked and recorded files are about to be deleted: chats that stay in memory mustn't look for them. */
export function dropLocalFiles(): void {
  for (const shelf of [direct, groups]) shelf.each((chat) => chat.dropLocalFiles());
}

function createShelf<Head>() {
  /** The one asked for last comes last. */
  const chats = new Map<string, Engine<Head>>();
  return {
    get(key: string, make: () => Engine<Head>): Engine<Head> {
      const chat = chats.get(key) ?? make();
      chats.delete(key);
      chats.set(key, chat);
      for (const [old, { isIdle, stop }] of chats) {
        if (chats.size <= KEPT) break;
        if (old === key || !isIdle()) continue;
        stop();
        chats.delete(old);
      }
      return chat;
    },
    each: (act: (chat: Engine<Head>) => void) => chats.forEach(act),
    some: (test: (chat: Engine<Head>) => boolean) => [...chats.values()].some(test),
    drop(test: (chat: Engine<Head>) => boolean): void {
      for (const [key, chat] of chats) {
        if (!test(chat)) continue;
        chat.stop();
        chats.delete(key);
      }
    },
  };
}
