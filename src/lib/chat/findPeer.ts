import { NoAnswer } from '#/lib/insist';
import { social } from '#/social';
import type { Person } from '../person';
import type { Peer } from './convo';
import { chatList } from './list/chatList';

export const isPeer = (person: Person): person is Peer => Boolean(person.user_id);

/**
 * Whoever is known by a name alone, as from a link: the server says whose it is by now. Without a connection the list
 * of chats does; else it fails.
 */
export async function findPeer(token: string, person: Person): Promise<Peer> {
  if (isPeer(person)) return person;
  try {
    return (await social.dmPeek(token, person, 1)).user;
  } catch (error) {
    const { chats, requests } = chatList(token).get();
    const listed = [...chats, ...requests].find(({ user }) => user.username === person.username);
    if (!(error instanceof NoAnswer) || !listed) throw error;
    return listed.user;
  }
}
