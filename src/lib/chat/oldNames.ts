import type { DmChat } from '#/contract/chat';
import type { UserSummary } from '#/contract/user';
import { accountTag } from '../accountTag';
import { moveOldPhotos } from './chatPhotos';
import { moveOldAside } from './conversation/aside';
import { moveOldOwn } from './conversation/outbox';
import { cachedPeers, moveOldThreads, threadKey } from './threadCache';

// Older versions of the app kept chats under the other one's username. Names change hands, so whoever bore one then is
// found by what was stored at that time. What that doesn't know waits until the chat is listed or opened.

type Person = Pick<UserSummary, 'user_id' | 'username'>;

/** By account: what people were called then, by user id. */
const namesThen = new Map<string, Map<string, string>>();
/** Chats that have been looked after in this run, with the name and thread that were known. */
const moved = new Set<string>();

/** At the first start of this version, with the lists that the older one has stored. */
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
    // Two people have one chat: what was written in another one wasn't for whoever is listed with theirs.
    return threads.get(thread) ?? (userId && listed.has(userId) ? undefined : userId);
  });
  void moveOldPhotos(idOf);
  void moveOldThreads(token, idOf);
  void moveOldAside(token, idOf);
}

/** With each list: unsent messages go by the chat that they were written in. */
export function moveByThreads(token: string, chats: readonly DmChat[]): void {
  const threads = new Map(chats.map(({ thread_id, user }) => [thread_id, user.user_id]));
  void moveOldOwn(token, (_, thread) => threads.get(thread ?? ''));
}

/** With the first list that this version loads: what nobody else ever sees, or what does no harm in a wrong chat. */
export function moveByNames(token: string, chats: readonly DmChat[]): void {
  const people = new Map(chats.map(({ user }) => [user.username, user]));
  const idOf = (name: string) => {
    const user = people.get(name);
    return user && mayHaveBorne(token, user) ? user.user_id : undefined;
  };
  void moveOldPhotos(idOf);
  void moveOldAside(token, idOf);
}

/** A chat opens, or the server has told more of it: what still lies under that person's name shows there. */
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

/** By user id: what people were called then. Whoever keeps it gives it back at the next start. */
export function oldNames(token: string): Record<string, string> {
  return Object.fromEntries(namesThen.get(accountTag(token)) ?? []);
}

export function knowOldNames(token: string, names: Record<string, string>): void {
  namesThen.set(accountTag(token), new Map(Object.entries(names)));
}

/** Nobody who was called otherwise then. */
function mayHaveBorne(token: string, { user_id, username }: Person): boolean {
  return (namesThen.get(accountTag(token))?.get(user_id) ?? username) === username;
}
