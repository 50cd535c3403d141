import { askedNow } from '#/lib/asked';
import type { Peer } from '#/lib/chat/convo';
import { setFollowingFor } from '#/lib/followStore';
import { allowPostsOf, dropPostsOf } from '#/lib/posts/marks';
import { createBus } from '#/lib/store';
import { social } from '#/social';

const blocked = createBus<[userId: string]>();
/** For lists of people that would still have them. */
export const onBlocked = blocked.on;

/** Ends all ties with somebody. Their posts leave every list at once; fails with what the server says. */
export async function blockPerson(token: string, person: Peer): Promise<void> {
  const asked = askedNow();
  await social.blockUser(token, person, true);
  dropPostsOf(person.user_id, asked);
  setFollowingFor(person.user_id, false, asked);
  blocked.emit(person.user_id);
}

/** Their posts come back with the next page or reload of each list; fails with what the server says. */
export async function unblockPerson(token: string, person: Peer): Promise<void> {
  const asked = askedNow();
  await social.blockUser(token, person, false);
  allowPostsOf(person.user_id, asked);
}
