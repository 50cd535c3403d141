import { askedNow } from '#/lib/asked';
import { setFollowingFor } from '#/lib/followStore';
import { allowPostsOf, dropPostsOf } from '#/lib/posts/marks';
import { createBus } from '#/lib/store';
import { social } from '#/social';

const blocked = createBus<[username: string]>();
/** For lists of people that would still have them. */
export const onBlocked = blocked.on;

/** Ends all ties with somebody. Their posts leave every list at once; fails with what the server says. */
export async function blockPerson(token: string, username: string): Promise<void> {
  const asked = askedNow();
  await social.blockUser(token, username, true);
  dropPostsOf(username, asked);
  setFollowingFor(username, false, asked);
  blocked.emit(username);
}

/** Their posts come back with the next page or reload of each list; fails with what the server says. */
export async function unblockPerson(token: string, username: string): Promise<void> {
  const asked = askedNow();
  await social.blockUser(token, username, false);
  allowPostsOf(username, asked);
}
