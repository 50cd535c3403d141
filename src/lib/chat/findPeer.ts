import { NoAnswer } from '#/lib/insist';
import { social } from '#/social';
import { isSame, type Person } from '../person';
import type { Peer } from './convo';
import { chatList } from './list/chatList';

export const isPeer = (person: Person): person is Peer => Boolean(person.user_id);

/**
 * Finds out whose name this is by now, when nothing else is known of a person, as from a link: from the server, or
 * without a connection from the list of chats; else it fails.
 */
export async function findPeer(token: string, person: Person): Promise<Peer> {
  if (isPeer(person)) return person;
  try {
    return (await social.dmPeek(token, person, 1)).user;
  } catch (error) {
    const { chats, requests } = chatList(token).get();
    const listed = [...chats, ...requests].find(({ user }) => isSame(user, person));
    if (!(error instanceof NoAnswer) || !listed) throw error;
    return listed.user;
  }
}
