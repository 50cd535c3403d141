import { askedNow } from '#/lib/asked';
import type { Peer } from '#/lib/chat/convo';
import { pressFollow } from '#/lib/followStore';
import { dropPostsOf } from '#/lib/posts/marks';
import { social } from '#/social';

/**
 * A press on somebody's follow button, wherever it stands: shown at once, and the last one wins. False when the server
 * didn't take it. Without a `token` it is only shown.
 */
export function followPerson(
  token: string | null | undefined,
  person: Peer & { is_private?: boolean },
  on: boolean,
  tries?: number,
): Promise<boolean> {
  const asked = askedNow();
  const send = async () => {
    const reply = token ? await social.follow(token, person, on) : {};
    if (person.is_private && !on) dropPostsOf(person.user_id, asked);
    return reply;
  };
  return pressFollow(person.user_id, !on ? 'none' : person.is_private ? 'asked' : 'follows', send, tries);
}
