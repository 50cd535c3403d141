import type { DmChat } from '#/contract/chat';
import type { UserSummary } from '#/contract/user';
import { accountTag } from '../accountTag';
import { moveOldPhotos } from './chatPhotos';
import { moveOldAside } from './conversation/aside';
import { moveOldOwn } from './conversation/outbox';
import { cachedPeers, moveOldThreads, threadKey } from './threadCache';

// Older versions of the app kept chats under the other one's username. Names change hands, so what was stored at that
// time tells who had which one. Chats of names that it doesn't tell wait until they are listed or opened.

type Person = Pick<UserSummary, 'user_id' | 'username'>;

/** By account: what people were called then, by user id. */
const namesThen = new Map<string, Map<string, string>>();
/** Chats that were moved in this run, each with the name and thread that were known. */
const moved = new Set<string>();

/** Moves chats at the first start of this version, by the lists that the older one has stored. */
export async function moveByLists(
  token: string,
  chats: readonly DmChat[],
  friends: readonly Person[],
): Promise<void> {
  const listed = new Map(chats.map(({ thread_id, user }) => [user.user_id, thread_id]));
  const threads = new Map(chats.map(({ thread_id, user }) => [thread_id, user.user_id]));
  // The lists are newer than what was kept of single chats.
  const people = [...(await cachedPeers(token)), ...friends, ...chats.map(({ user }) => user)];
  namesThen.set(accountTag(token), new Map(people.map(({ user_id, username }) => [user_id, username])));
  const ids = new Map(people.map(({ user_id, username }) => [username, user_id]));
  const idOf = (name: string) => ids.get(name);
  void moveOldOwn(token, (name, thread) => {
    const userId = idOf(name);
    if (!thread) return userId;
    // Two people have only one chat: a text from another thread wasn't written to the person who has this name now.
    return threads.get(thread) ?? (userId && listed.has(userId) ? undefined : userId);
  });
  void moveOldPhotos(idOf);
  void moveOldThreads(token, idOf);
  void moveOldAside(token, idOf);
}

/** Moves unsent messages with each list, by the chat that they were written in. */
export function moveByThreads(token: string, chats: readonly DmChat[]): void {
  const threads = new Map(chats.map(({ thread_id, user }) => [thread_id, user.user_id]));
  void moveOldOwn(token, (_, thread) => threads.get(thread ?? ''));
}

/** Moves photos and given-up messages with the first list that this version loads: in a wrong chat they do no harm. */
export function moveByNames(token: string, chats: readonly DmChat[]): void {
  const people = new Map(chats.map(({ user }) => [user.username, user]));
  const idOf = (name: string) => {
    const user = people.get(name);
    return user && mayHaveBorne(token, user) ? user.user_id : undefined;
  };
  void moveOldPhotos(idOf);
  void moveOldAside(token, idOf);
}

/** A chat opens, or the server has told more of it: moves there what is still kept under this person's name. */
export function moveByChat(token: string, user: Person, threadId: string | null): void {
  const look = [threadKey(token, user.user_id), user.username, threadId].join('|');
  if (moved.has(look)) return;
  moved.add(look);
  const isTheirs = (name: string) => name === user.username && mayHaveBorne(token, user);
  const idOf = (name: string) => (isTheirs(name) ? user.user_id : undefined);
  const ofText = (name: string, thread?: string) =>
    (thread ? thread === threadId : isTheirs(name)) ? user.user_id : undefined;
  void moveOldOwn(token, ofText, false);
  void moveOldPhotos(idOf);
  void moveOldAside(token, idOf);
}

/** By user id: what people were called then. The list of chats stores it, and gives it back at the next start. */
export function oldNames(token: string): Record<string, string> {
  return Object.fromEntries(namesThen.get(accountTag(token)) ?? []);
}

export function knowOldNames(token: string, names: Record<string, string>): void {
  namesThen.set(accountTag(token), new Map(Object.entries(names)));
}

/** False for somebody who had another name then. */
function mayHaveBorne(token: string, { user_id, username }: Person): boolean {
  return (namesThen.get(accountTag(token))?.get(user_id) ?? username) === username;
}
