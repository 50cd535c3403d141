import type { DmChat } from '#/contract/chat';
import { moveOldPhotos } from './chatPhotos';
import { moveOldAside } from './conversation/aside';
import { moveOldOwn } from './conversation/outbox';
import { moveOldThreads } from './threadCache';

// Older versions of the app kept chats under the other one's username. Names change hands, so whoever bore one then is
// found by the lists of that time. What isn't found stays as it is.

/** With the first list that this version sees: what is shown behind and in chats. */
export function moveOldLooks(token: string, chats: readonly DmChat[]): void {
  const people = new Map(chats.map(({ user }) => [user.username, user.user_id]));
  const idOf = (name: string) => people.get(name);
  void moveOldPhotos(idOf);
  void moveOldThreads(token, idOf);
  moveOldAside(token, idOf);
}

/**
 * Unsent messages go by the chat that they were written in. One without any goes by its name, but only with a list that
 * was stored together with it: another one may name somebody else.
 */
export function moveOldTexts(token: string, chats: readonly DmChat[], isOfThatTime: boolean): void {
  const threads = new Map(chats.map(({ thread_id, user }) => [thread_id, user.user_id]));
  const people = new Map(isOfThatTime ? chats.map(({ user }) => [user.username, user.user_id]) : []);
  void moveOldOwn(token, (name, thread) => (thread ? threads.get(thread) : people.get(name)));
}
